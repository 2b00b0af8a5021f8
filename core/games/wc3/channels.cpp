/*
 * Keeps the rosters of the joined channels in step with the service's replies and notifications. A
 * notification names its channel by id; the channel is looked up, its roster changed, and an
 * activity with the slot is queued for the client. One counter stamps each changed roster, and a
 * stamp of 0 marks a channel whose roster is still to come. Such a channel has a slot and can be
 * selected, but isn't offered as ready. Channels lie in a vector, so pointers to them don't
 * outlast opening or closing one.
 */
#include "core/games/wc3/channels.h"

#include "core/games/wc3/fields.h"
#include "core/games/wc3/members.h"
#include "core/safe_text.h"
#include "system/find.h"
#include "system/unicode.h"

#include <algorithm>
#include <map>
#include <set>

namespace wc3 {
namespace {

using Members = std::vector<Wc3ChannelMember>;

// As many as a std::uint8_t can tell apart. The search for a free slot in open relies on this
// limit to end.
constexpr unsigned slot_count = 256;

// The order of each roster. read_roster sorts by this key and on_member_joined searches by it, so
// both must use the same one.
std::string sort_key(Wc3ChannelMember const& member)
{
    return unicode::to_lower(member.name);
}

/// Sorts members by name; those whose names differ only in case keep the service's order. Members that can't be parsed
/// are left out, and the first such error is returned.
CoreResult<> read_roster(ByteView channel_info, Members& members)
{
    // Equal keys are kept in the order of insertion, which is what preserves the service's order
    // for "zed" and "Zed".
    std::multimap<std::string, Wc3ChannelMember> by_name;
    std::set<Wc3ToonIdentity> taken;
    auto outcome = for_each_item(channel_info, 5, "channel member is not bytes", [&](ByteView item) -> CoreResult<> {
        // Once the roster is full, further items are passed over unread, so errors in them aren't
        // reported either.
        if (by_name.size() == JoinedChannels::most_members)
            return {};
        auto member = TRY(read_channel_member(item));
        // The first entry with an identity wins. std::move is only a cast, so sort_key still reads
        // the name before emplace moves the member.
        if (taken.insert(member.identity).second)
            by_name.emplace(sort_key(member), std::move(member));
        return {};
    });

    // Done even if an item failed, so one malformed member doesn't cost the channel the others.
    members.clear();
    members.reserve(by_name.size());
    for (auto& [key, member] : by_name)
        members.push_back(std::move(member));
    return outcome;
}

Wc3ChannelMember* find_member(JoinedChannel& channel, Wc3ToonIdentity const& identity)
{
    return first_with(channel.roster.members, identity, &Wc3ChannelMember::identity);
}

} // namespace

JoinedChannel const* JoinedChannels::in_slot(std::uint8_t slot) const
{
    return first_with(channels_, slot, [](auto& channel) { return channel.roster.slot; });
}

// A join can select a channel before its roster arrives, so the selection alone isn't enough. The
// result is null if no channel has a roster.
JoinedChannel const* JoinedChannels::roster_ready() const
{
    if (auto const* const selected = selected_slot_ ? in_slot(*selected_slot_) : nullptr)
        if (selected->has_roster())
            return selected;
    return first_where(channels_, &JoinedChannel::has_roster);
}

CoreResult<> JoinedChannels::join(ByteView id, std::string_view name)
{
    // The reply to a join and the ChannelAdded notification can come in either order; whichever is
    // first opens the channel. A channel that is already open keeps its name.
    auto* channel = with_id(id);
    if (!channel)
        channel = TRY(open(id, name));
    // A join moves the selection even if another channel is selected, unlike on_channel_added.
    selected_slot_ = channel->roster.slot;
    return {};
}

void JoinedChannels::leave(ByteView id, Activities& activities)
{
    if (auto* const channel = with_id(id))
        close(*channel, Successor::Last, activities);
}

void JoinedChannels::stay(ByteView id, Activities& activities)
{
    auto* const channel = with_id(id);
    if (!channel || !channel->has_roster())
        return;
    auto const& roster = channel->roster;
    activities.push_back({Wc3Activity::ChannelEntered{roster.name, roster.members.size(), roster.slot, true}});
    // The members are the same, but a new revision makes the roster count as changed.
    note_change(*channel);
}

CoreResult<> JoinedChannels::on_channel_added(ByteView body, Activities& activities)
{
    auto const info = TRY(need_bytes(body, 1, "ChannelAdded has no channel info"));
    auto const id = proto::find_bytes_field(info, 1).value_or(ByteView());
    if (id.empty())
        return wire_fault("channel has no id");

    auto const name = as_text(proto::find_bytes_field(info, 2).value_or(ByteView()));
    auto* channel = with_id(id);
    if (!channel) {
        channel = TRY(open(id, name));
        // Takes the selection only if there is none, so a channel that the service adds doesn't
        // displace the user's choice.
        selected_slot_ = selected_slot_.value_or(channel->roster.slot);
    }
    // Bound only after open, which may move the channels to other memory.
    auto& roster = channel->roster;
    // A missing or unshowable name leaves the present one, which is the default from open if the
    // channel is new.
    if (auto const shown = safe_text(name); !shown.empty())
        give_name(*channel, shown);
    // The error is held back until the end: the readable members, the revision and the activity
    // count all the same.
    auto outcome = read_roster(info, roster.members);
    // Set directly because note_change skips a channel whose revision is still 0, and this is
    // where it stops being 0.
    channel->revision = ++roster_revision_;
    activities.push_back({Wc3Activity::ChannelEntered{roster.name, roster.members.size(), roster.slot}});
    return outcome;
}

void JoinedChannels::on_channel_removed(ByteView body, Activities& activities)
{
    if (auto* const channel = named_in(body))
        close(*channel, Successor::First, activities);
}

CoreResult<> JoinedChannels::on_member_joined(ByteView body, Activities& activities)
{
    auto* const channel = named_in(body);
    if (!channel)
        return {};
    auto member = TRY(find_channel_member(body));
    if (!member)
        return {};
    // Reported even if the roster is full or already holds this member, in which case the roster
    // and its revision stay as they are.
    activities.push_back({Wc3Activity::MemberJoined{member->name, channel->roster.slot}});
    auto& members = channel->roster.members;
    if (members.size() < most_members && !find_member(*channel, member->identity)) {
        // Needs a sorted roster. upper_bound puts the newcomer behind members with an equal key,
        // so "ZED" goes after "zed" and "Zed".
        auto const place = std::ranges::upper_bound(members, sort_key(*member), {}, sort_key);
        members.insert(place, *std::move(member));
        note_change(*channel);
    }
    return {};
}

CoreResult<> JoinedChannels::on_member_left(ByteView body, Activities& activities)
{
    auto* const channel = named_in(body);
    if (!channel)
        return {};
    auto const gone = TRY(find_channel_member(body));
    auto name = gone ? gone->name : TRY(find_member_name(body));
    // Without an identity, only the shown name is left to compare, which others may share.
    auto const is_gone = [&](Wc3ChannelMember const& member) {
        return gone ? member.identity == gone->identity : member.name == name;
    };
    if (std::erase_if(channel->roster.members, is_gone) > 0)
        note_change(*channel);
    // Reported whether or not somebody was removed. The name is moved only now, since is_gone
    // compares with it by reference.
    activities.push_back({Wc3Activity::MemberLeft{std::move(name), channel->roster.slot}});
    return {};
}

CoreResult<> JoinedChannels::on_message(ByteView body, Activities& activities)
{
    auto const* const channel = named_in(body);
    if (!channel)
        return {};
    auto const message = TRY(need_bytes(body, 2, "chat callback has no message"));
    auto const text_field = TRY(need_bytes(message, 1, "chat message has no text"));
    auto text = TRY(read_classic_text(text_field, "chat message"));
    activities.push_back({Wc3Activity::ChannelNotice{std::move(text), channel->roster.slot}});
    return {};
}

CoreResult<> JoinedChannels::on_presence(ByteView body)
{
    if (body.empty())
        return {};
    auto const subject = TRY(read_presence_subject(body));
    CoreResult<> outcome;
    // The same person can be in several channels, each with a copy of the member, so the search
    // doesn't stop at the first.
    for (auto& channel : channels_) {
        if (auto* const member = find_member(channel, subject)) {
            // Compared with the result below, so that a presence that repeats what is known
            // doesn't raise the revision.
            auto const before = *member;
            outcome = apply_member_presence(*member, body);
            if (*member != before)
                note_change(channel);
        }
    }
    return outcome;
}

CoreResult<> JoinedChannels::on_presence_batch(ByteView body)
{
    return for_each_item(body, 1, "BatchUpdateMemberPresence contains a non-message update",
                         [this](ByteView update) { return on_presence(update); });
}

JoinedChannel* JoinedChannels::with_id(ByteView id)
{
    return first_where(channels_, [&](auto& channel) { return std::ranges::equal(channel.id, id); });
}

// Null both if the notification has no id and if the user isn't in that channel; callers ignore
// the two alike.
JoinedChannel* JoinedChannels::named_in(ByteView notification)
{
    auto const id = proto::find_bytes_field(notification, 1);
    return id ? with_id(*id) : nullptr;
}

CoreResult<JoinedChannel*> JoinedChannels::open(ByteView id, std::string_view name)
{
    // Must come before the search below: with 256 slots in use, slot would wrap from 255 to 0 and
    // the loop would never end.
    if (channels_.size() == slot_count)
        return wire_fault("too many simultaneous WC3 chat channels");
    std::uint8_t slot = 0;
    // Takes the lowest free slot: with 0, 2 and 3 in use, the new channel gets 1.
    while (in_slot(slot))
        ++slot;
    auto const shown = safe_text(name);
    channels_.push_back({secret_copy(id), {.slot = slot}});
    give_name(channels_.back(), shown.empty() ? "WC3 channel" : shown);
    return &channels_.back();
}

void JoinedChannels::give_name(JoinedChannel& channel, std::string_view wanted)
{
    // The channel itself is left out, so one that is announced again under its own name doesn't
    // get a number.
    auto const is_taken = [&](std::string const& name) {
        return std::ranges::any_of(channels_,
                                   [&](auto& other) { return &other != &channel && other.roster.name == name; });
    };
    std::string name(wanted);
    // With "A" and "A (2)" open, the next "A" becomes "A (3)". The loop ends because there are
    // finitely many other names.
    for (int number = 2; is_taken(name); ++number)
        name = fmt::format("{} ({})", wanted, number);
    channel.roster.name = std::move(name);
}

void JoinedChannels::close(JoinedChannel& channel, Successor successor, Activities& activities)
{
    // Taken out first, since after the erase the reference no longer denotes this channel.
    auto roster = std::move(channel.roster);
    channels_.erase(channels_.begin() + (&channel - channels_.data()));
    if (selected_slot_ == roster.slot) {
        selected_slot_.reset();
        // With First, the test for an empty selection lets only the first match in. With Last,
        // each match replaces the one before. If no other channel has a roster, nothing is
        // selected.
        for (auto const& other : channels_)
            if (other.has_roster() && (!selected_slot_ || successor == Successor::Last))
                selected_slot_ = other.roster.slot;
    }
    activities.push_back({Wc3Activity::ChannelLeft{roster.slot, std::move(roster.name), std::move(roster.members)}});
}

/// Changes don't count until the service has sent the channel's roster.
void JoinedChannels::note_change(JoinedChannel& channel)
{
    if (channel.has_roster())
        channel.revision = ++roster_revision_;
}

} // namespace wc3
