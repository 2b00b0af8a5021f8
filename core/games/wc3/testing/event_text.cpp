#include "core/games/wc3/testing/event_text.h"

#include "core/games/wc3/clan.h"
#include "system/overloaded.h"
#include "system/strings.h"

namespace wc3 {
namespace {

template <class Item, class Describe>
std::string listed(std::vector<Item> const& items, std::string_view separator, Describe describe)
{
    std::vector<std::string> texts;
    for (auto const& item : items)
        texts.push_back(describe(item));
    return strings::join(texts, separator);
}

} // namespace

std::string text_of(Wc3Activity const& activity)
{
    using A = Wc3Activity;
    return std::visit(
        Overloaded{
            [](A::ChannelEntered const& it) {
                return fmt::format("{} {} with {} at {}", it.still_there ? "still in" : "entered", it.channel,
                                   it.member_count, it.slot);
            },
            [](A::ChannelLeft const& it) { return fmt::format("left {} at {}", it.channel, it.slot); },
            [](A::MemberJoined const& it) { return fmt::format("{} joined {}", it.name, it.slot); },
            [](A::MemberLeft const& it) { return fmt::format("{} left {}", it.name.value_or("somebody"), it.slot); },
            [](A::ChannelNotice const& it) { return fmt::format("at {}: {}", it.slot, it.text); },
            [](A::Whisper const& it) {
                return fmt::format("{} {} ({}): {}", it.echo ? "to" : "from", it.peer, it.account_id, it.text);
            },
            [](A::Notice const& it) { return it.text; },
        },
        activity.what);
}

std::string text_of(std::vector<Wc3Activity> const& activities)
{
    return listed(activities, " | ", [](auto& activity) { return text_of(activity); });
}

std::string text_of(Wc3ChannelMember const& member)
{
    constexpr char const* statuses[] = {" offline", "", " away", " busy"};
    return member.name + (member.avatar_id ? " " + *member.avatar_id : "") +
           (member.clan_abbreviation ? " <" + *member.clan_abbreviation + ">" : "") +
           statuses[static_cast<std::size_t>(member.status)];
}

std::string text_of(Wc3ChannelRoster const& roster)
{
    return fmt::format("{} at {}: {}", roster.name, roster.slot,
                       listed(roster.members, ", ", [](auto& member) { return text_of(member); }));
}

std::string text_of(std::vector<Wc3Friend> const& friends)
{
    return listed(friends, ", ", [](auto& one) { return one.battle_tag + (one.offline ? " offline" : ""); });
}

std::string text_of(Wc3ClanSnapshot const& snapshot)
{
    auto const failure = snapshot.failure ? " ! " + *snapshot.failure : "";
    auto const* const clan = std::get_if<Wc3ClanSnapshot::Member>(&snapshot.state);
    if (!clan)
        return debug_text(snapshot.state) + failure;
    auto const members =
        listed(snapshot.members, ", ", [](auto& one) { return fmt::format("{} {}", one.name, one.rank); });
    return fmt::format("{} {} ({}): {}{}", clan->tag, clan->name, clan->message_of_the_day, members, failure);
}

} // namespace wc3
