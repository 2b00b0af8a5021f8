#include "ui/products/sc2/chat_text.h"

#include "ui/products/chat_links.h"
#include "ui/products/sc2/palette.h"

#include <fmt/core.h>

namespace ui::sc2 {
namespace {

using Row = TranscriptRowModel;

StyledTranscriptText wording(Row::Info const& info)
{
    return {.text = info.text, .color = palette::accent_light};
}

StyledTranscriptText wording(Row::Joined const& joined)
{
    return {.text = divider_of("", joined).sentence(), .color = palette::accent_light};
}

StyledTranscriptText wording(Row::Membership const& change)
{
    auto const phrase = membership_phrase(change.members.size(), change.left);
    return {.text = fmt::format("{} {}", lead_name(change.members), phrase), .color = palette::text_dim};
}

StyledTranscriptText wording(Row::Digest const& digest)
{
    return {.text = fmt::format("{} joined · {} left", digest.joined.size(), digest.left.size()),
            .color = palette::text_dim};
}

StyledTranscriptText wording(Row::Chat const& chat)
{
    bool const by_party_member = chat.in_party || chat.speaker.relation_rank == RelationRank::PartyMember;
    StyledTranscriptText line{.text = chat.speaker.name + ": ",
                              .emphasis = ByteRange{0, chat.speaker.name.size() + 1},
                              .color = chat.in_party ? palette::party_text : palette::text,
                              .accent_color = by_party_member ? palette::green : palette::accent};

    auto const message = lobby_links(chat.text);
    for (auto const& link : message.links)
        line.link_ranges.push_back({line.text.size() + link.range.start, line.text.size() + link.range.end});
    line.text += message.text;
    return line;
}

StyledTranscriptText wording(Row::Notice const& notice)
{
    return {.text = "!  " + notice.text,
            .emphasis = ByteRange{0, 1},
            .color = palette::alert,
            .accent_color = palette::accent};
}

StyledTranscriptText wording(Row const& row)
{
    return std::visit([](auto const& content) { return wording(content); }, row.content);
}

} // namespace

transcript::Divider divider_of(std::string time, Row::Joined const& joined)
{
    return {std::move(time), "You joined", joined.channel, fmt::format("· {} online", joined.member_count)};
}

StyledTranscriptText membership_line(Row const& row)
{
    auto line = wording(row);
    line.links = web_links(line.text);
    for (auto const& link : line.links)
        line.link_ranges.push_back(link.range);
    return line;
}

std::string membership_line_text(Row const& row)
{
    return wording(row).text;
}

std::string_view lead_name(std::span<Sc2RosterEntry const> members)
{
    return members.empty() ? std::string_view("Someone") : members.front().name;
}

std::string membership_phrase(size_t count, bool left)
{
    std::string const verb = left ? "left the channel" : "joined";
    return count < 2 ? verb : fmt::format("and {} others {}", count - 1, verb);
}

} // namespace ui::sc2
