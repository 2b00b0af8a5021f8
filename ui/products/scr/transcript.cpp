#include "ui/products/scr/transcript.h"

#include "system/overloaded.h"
#include "system/unicode.h"
#include "ui/foundation/fonts.h"
#include "ui/patterns/transcript.h"
#include "ui/products/scr/palette.h"

#include <fmt/core.h>

namespace ui::scr {

using namespace toolkit;
using classic::EntryText;

namespace {

using Entry = ScrTranscriptEntry;

classic::TranscriptLook const look{
    .row_id = "scr-transcript-row",
    .text_id = "scr-transcript-text",
    .label_font = fonts::eurostile,
    .time = palette::text_aside,
    .selection = palette::selection,
};

transcript::DividerLook const divider_look{
    .font = fonts::eurostile,
    .rule = palette::red.with_alpha(0.6f),
    .words = palette::accent,
    .channel = palette::text,
    .aside = palette::text_aside,
    .word_gap = 6,
};

transcript::Divider divider_of(ScrTranscriptLine const& line, Entry::JoinNotice const& join)
{
    return {line.entry.time + " ///", "YOU JOINED", unicode::to_upper(join.channel),
            fmt::format("/// {} ONLINE", line.online)};
}

EntryText chat_text(Entry::ChatLine const& chat)
{
    constexpr std::string_view leads[] = {"", "WHISPER  ", "* "}; // Indexed by `ChatLineKind`.
    auto const speaker = chat.kind == ChatLineKind::Emote ? chat.speaker : chat.speaker + ":";
    return classic::emphasized_text(leads[static_cast<size_t>(chat.kind)], speaker, " " + chat.text, palette::text,
                                    palette::accent);
}

EntryText notice_text(Entry::Notice const& notice)
{
    if (notice.plain)
        return {.text = notice.text, .base_color = palette::text_quiet};
    return classic::emphasized_text("", "BROADCAST:", " " + notice.text, palette::text_quiet, palette::accent);
}

} // namespace

EntryText entry_text(ScrTranscriptLine const& line)
{
    return std::visit(Overloaded{
                          [&](Entry::JoinNotice const& join) {
                              return EntryText{.text = divider_of(line, join).sentence(),
                                               .base_color = palette::accent};
                          },
                          [](Entry::ChatLine const& chat) { return chat_text(chat); },
                          [](Entry::Notice const& notice) { return notice_text(notice); },
                          [](Entry::Alert const& alert) { return classic::alert_text(alert.text, palette::alert); },
                      },
                      line.entry.content);
}

Element transcript_body(ScrTranscriptLine const& line, classic::RowPlace place)
{
    if (auto const* join = std::get_if<Entry::JoinNotice>(&line.entry.content))
        return transcript::divider_row(divider_look, divider_of(line, *join));
    return classic::message_row(look, std::move(place), line.entry.time, entry_text(line), line.avatar);
}

Element no_channel_hint()
{
    return classic::empty_transcript(look, "JOIN A CHANNEL TO BEGIN CHATTING");
}

} // namespace ui::scr
