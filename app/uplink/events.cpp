/*
 * Builds the values that feed events carry, from chat entries to whole rosters, and measures
 * events for the memory limits. Callers keep their members in a map by handle: `Roster::of` turns
 * one such map into a full list, while `RosterDelta::between` compares an earlier map with a later
 * one. `listed_users` works on any finished event, so that the queue and the stream can limit long
 * lists without knowing the kinds that have them.
 */
#include "app/uplink/events.h"

#include "core/battle_tag.h"
#include "system/unicode.h"

namespace app {
namespace {

constexpr std::size_t most_characters_of_a_body = 4000;

/// In the order of `sc2::PresenceKind`.
constexpr std::string_view presence_words[] = {"available", "away", "busy", "in_game", "offline", "unknown"};

template <class Names>
std::optional<std::string> name_in(Names const& names, typename Names::key_type id)
{
    auto const found = names.find(id);
    return found != names.end() ? std::optional(found->second) : std::nullopt;
}

} // namespace

LiveFeedChannel LiveFeedChannel::for_key(sc2::ConversationKey const& key, ClubNames const& clubs,
                                         PublicChannelNames const& public_channels)
{
    // A club that isn't in `clubs` gets no name at all. A public channel that isn't in
    // `public_channels` goes on to the fallback title below.
    if (auto const* const club = key.get_if<sc2::ConversationKey::Club>())
        return {key.text(), name_in(clubs, club->id)};
    if (auto const* const channel = key.get_if<sc2::ConversationKey::Public>())
        if (auto name = name_in(public_channels, channel->id))
            return {key.text(), std::move(name)};
    return {key.text(), key.fallback_title()};
}

LiveFeedMember LiveFeedMember::from_channel_member(sc2::chat::MemberEntry const& entry)
{
    LiveFeedMember member{.handle = entry.member_handle, .clan_tag = entry.clan_tag, .portrait = entry.presence_detail};
    if (entry.display_name)
        member.name = strip_discriminator(*entry.display_name);
    return member;
}

LiveFeedMember LiveFeedMember::from_channel_member(sc2::chat::MemberEntry const& entry, bool is_local,
                                                   std::uint64_t joined_order)
{
    auto member = from_channel_member(entry);
    // The value is used as an index without a range check, so each presence kind needs a word at
    // its own position.
    member.presence = presence_words[static_cast<std::size_t>(entry.presence)];
    member.is_local = is_local;
    member.joined_order = joined_order;
    return member;
}

namespace feed {

Roster Roster::of(LiveFeedChannel channel, MembersByHandle const& members)
{
    Roster roster{.channel = std::move(channel), .count = static_cast<std::uint32_t>(members.size())};
    roster.users.reserve(members.size());
    for (auto const& [handle, member] : members)
        roster.users.push_back(member);
    return roster;
}

// If `before` has the members 1 and 2, and `after` has an unchanged 2 and a new 3, only 3 is
// listed. That 1 is gone isn't reported here. A change in any field, even `joined_order`, lists
// the member again.
std::optional<RosterDelta> RosterDelta::between(LiveFeedChannel channel, MembersByHandle const& before,
                                                MembersByHandle const& after)
{
    RosterDelta delta{std::move(channel)};
    for (auto const& [handle, member] : after)
        if (auto const known = before.find(handle); known == before.end() || known->second != member)
            delta.users.push_back(member);
    return delta.users.empty() ? std::nullopt : std::optional(std::move(delta));
}

std::string capped_body(std::string_view text)
{
    // A character takes at least one byte, so 4000 bytes can't exceed the limit. Longer texts need
    // counting: 3000 characters of two bytes each make 6000 bytes, but are still within it.
    bool const surely_fits = text.size() <= most_characters_of_a_body;
    return std::string(surely_fits ? text : unicode::first_characters(text, most_characters_of_a_body));
}

} // namespace feed

std::size_t listed_users(LiveFeedEvent const& any_event)
{
    auto const count = [](auto const& event) -> std::size_t {
        // Decided at compile time by the field's name. `MemberJoined` has a single `user` and
        // counts as 0, and so would a new event whose list has another name.
        if constexpr (requires { event.users; })
            return event.users.size();
        return 0;
    };
    return std::visit(count, any_event);
}

} // namespace app
