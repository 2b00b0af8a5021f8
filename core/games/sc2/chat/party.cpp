#include "core/games/sc2/chat/party.h"

#include "core/games/sc2/chat/diagnostics.h"
#include "core/games/sc2/chat/joins.h"
#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/requests.h"
#include "system/strings.h"

#include <algorithm>
#include <array>

namespace sc2::chat {
namespace {

int status_byte(std::optional<PartyMemberStatus> status)
{
    constexpr int none = 255;
    return status ? static_cast<int>(*status) : none;
}

std::string members_text(ChannelSlot const& slot)
{
    std::vector<std::string> members;
    for (auto const& [handle, member] : slot.members)
        members.push_back(fmt::format("({}, {})", handle, status_byte(member.party_status)));
    return strings::join(members, ", ");
}

std::string changes_text(ChatMembership const& membership)
{
    constexpr std::array kind_names{"Join", "Leave", "Status"};
    std::vector<std::string> changes;
    for (auto const& change : membership.changes)
        changes.push_back(fmt::format("({}, {}, {}, {})", optional_text(change.presence_id), change.member_handle,
                                      kind_names.at(static_cast<std::size_t>(change.kind)),
                                      status_byte(change.party_status)));
    return strings::join(changes, ", ");
}

bool puts_the_user_out(ChatMembership const& applied, ChannelSlot const& slot)
{
    return std::ranges::any_of(applied.changes, [&slot](auto const& change) {
        return change.kind == MembershipChangeKind::Leave && change.member_handle == slot.local_member;
    });
}

} // namespace

CoreResult<> Party::answer_invitation(std::uint8_t channel_index, bool accept)
{
    auto const answer = accept ? native::InviteAnswer::Accept : native::InviteAnswer::Decline;
    auto const request = TRY(native::encode_chat_invite_answer(channel_index, answer));
    trace(fmt::format("{} party invitation for channel {}; members=[{}]; packet={}", accept ? "accepting" : "declining",
                      channel_index, is_on(channel_index) ? members_text(*channel_) : "", to_hex(request)));
    TRY(link_.send(request));

    if (accept) {
        accepted_.insert(channel_index);
        return publish_status(channel_index);
    }
    release(channel_index);
    return {};
}

CoreResult<> Party::leave()
{
    if (!channel_)
        return fail(CoreError::Native, "party channel is not joined");
    auto const index = channel_->index;
    release(index);
    return link_.send(native::encode_chat_leave(index));
}

bool Party::concerns(ChatJoin const& join) const
{
    bool const names_only_our_index =
        !join.channel_name_id && !join.token && join.channel_index && is_on(*join.channel_index);
    return join.success && (join.channel_type == channel_type::party || names_only_our_index);
}

bool Party::concerns(ChatMembership const& membership) const
{
    auto const index = membership.channel_index;
    return invited_.contains(index) || accepted_.contains(index) || is_on(index) ||
           std::ranges::any_of(membership.changes, [](auto const& change) { return change.party_status.has_value(); });
}

void Party::on_invitation(std::uint8_t channel_index)
{
    if (!channel_)
        open_channel(channel_index);
    invited_.insert(channel_index);
    published_.erase(channel_index);
    identify_local_member(channel_index);
}

CoreResult<> Party::on_join(ChatJoin const& join)
{
    auto const [index, member_handle] = TRY(chat_join_outcome(join));
    bool const is_new = !is_on(index);
    if (is_new)
        open_channel(index);
    channel_->key = ConversationKey::Party{};
    channel_->local_member = member_handle;

    invited_.erase(index);
    accepted_.insert(index);
    TRY(publish_status(index));
    report_join_once();
    if (is_new && !channel_->members.empty())
        report_roster();
    return {};
}

CoreResult<> Party::on_membership(ChatMembership const& membership)
{
    auto const index = membership.channel_index;
    trace(fmt::format("party membership channel {} end={} changes=[{}]", index, membership.end_of_initial,
                      changes_text(membership)));
    if (!channel_)
        open_channel(index);
    if (!is_on(index)) {
        apply_membership_changes(set_aside_[index], membership, party_slot);
        return {};
    }

    for (auto& event : apply_membership_changes(*channel_, membership, party_slot))
        link_.report(std::move(event));
    if (puts_the_user_out(membership, *channel_)) {
        release(index);
        return {};
    }
    identify_local_member(index);
    TRY(publish_status(index));

    if (published_.contains(index)) {
        if (!channel_->local_member)
            return fail(CoreError::Native, "party channel omitted the local member");
        report_join_once();
    }
    report_roster();
    return {};
}

/// Once, as soon as the invitation is accepted and the user's member handle is known.
CoreResult<> Party::publish_status(std::uint8_t channel_index)
{
    if (!accepted_.contains(channel_index) || published_.contains(channel_index))
        return {};
    identify_local_member(channel_index);
    if (!is_on(channel_index) || !channel_->local_member) {
        trace(fmt::format("accepted party channel {}; waiting for the local member handle", channel_index));
        return {};
    }

    auto const handle = *channel_->local_member;
    TRY(link_.send(native::encode_status_change(link_.protocol(), channel_index, handle)));
    forget(channel_index);
    published_.insert(channel_index);
    trace(fmt::format("published party online status for member {} on channel {}", handle, channel_index));
    return {};
}

void Party::release(std::uint8_t channel_index)
{
    forget(channel_index);
    set_aside_.erase(channel_index);
    if (is_on(channel_index))
        channel_.reset();
}

void Party::report_roster()
{
    link_.report(channel_roster(*channel_, party_slot));
}

/// Takes the place of an earlier party, whose invitation stays good if it is still open.
void Party::open_channel(std::uint8_t channel_index)
{
    if (channel_ && invited_.contains(channel_->index))
        set_aside_[channel_->index] = *channel_;
    else if (channel_)
        forget(channel_->index);

    channel_ = Channel{std::move(set_aside_[channel_index]), channel_index};
    set_aside_.erase(channel_index);
}

/// An invitation doesn't tell the user's handle, but if only one member is marked as invited, that is the user.
void Party::identify_local_member(std::uint8_t channel_index)
{
    bool const is_expected = invited_.contains(channel_index) || accepted_.contains(channel_index);
    if (!is_expected || !is_on(channel_index) || channel_->local_member)
        return;

    auto const is_invited = [](auto const& member) { return member.second.party_status == PartyMemberStatus::Invited; };
    if (std::ranges::count_if(channel_->members, is_invited) != 1)
        return;
    auto const handle = std::ranges::find_if(channel_->members, is_invited)->first;
    channel_->local_member = handle;
    trace(fmt::format("identified invited local party member {} on channel {}", handle, channel_index));
}

void Party::report_join_once()
{
    if (!std::exchange(channel_->join_reported, true))
        link_.report(ChannelJoined{ConversationKey::Party{}, std::nullopt, *channel_->local_member, party_slot});
}

void Party::forget(std::uint8_t channel_index)
{
    invited_.erase(channel_index);
    accepted_.erase(channel_index);
    published_.erase(channel_index);
}

void Party::trace(std::string_view message) const
{
    party_trace(link_.environment, message);
}

} // namespace sc2::chat
