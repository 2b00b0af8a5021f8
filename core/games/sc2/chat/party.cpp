/*
 * Keeps the parties by channel index and chooses the one shown in `party_slot`. Invitations, joins
 * and member lists may arrive in different orders, so each handler creates a missing entry through
 * `on` and continues from the stage it finds. The online status goes out once the party is
 * accepted, shown and the user's handle is known, whichever event completes these conditions.
 * `release` removes an entry and ends its display, so no reference to that entry may be used
 * afterwards.
 */
#include "core/games/sc2/chat/party.h"

#include "core/games/sc2/chat/diagnostics.h"
#include "core/games/sc2/chat/joins.h"
#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/chat/people.h"
#include "core/games/sc2/native/requests.h"
#include "system/random.h"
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
    // The values of the change kind are indexes into this array, so the order must match. `at`
    // throws for a kind beyond the last name.
    constexpr std::array kind_names{"Join", "Leave", "Status"};
    std::vector<std::string> changes;
    for (auto const& change : membership.changes)
        changes.push_back(fmt::format("({}, {}, {}, {})", optional_text(change.presence_id), change.member_handle,
                                      kind_names.at(static_cast<std::size_t>(change.kind)),
                                      status_byte(change.party_status)));
    return strings::join(changes, ", ");
}

} // namespace

using Stage = Party::Channel::Stage;

bool Party::Channel::is_open_under(std::uint64_t wanted) const
{
    // One entry can be open under several numbers, because a repeated invitation on its index may
    // get a number of its own.
    return number() == wanted || std::ranges::count(later_numbers, wanted) > 0;
}

CoreResult<> Party::answer_invitation(std::uint8_t channel_index, std::uint64_t number, bool accept)
{
    auto const found = parties_.find(channel_index);
    // Declining an invitation that is gone counts as done. Accepting it must fail, because there
    // is nothing to join.
    if (found == parties_.end() || !found->second.is_open_under(number))
        return accept ? fail(CoreError::Native, "That invitation is no longer open.") : CoreResult<>();
    auto& party = found->second;
    // Once the status is published, a further answer sends nothing, not even a decline.
    if (party.stage == Stage::Published)
        return {};

    auto const answer = accept ? native::InviteAnswer::Accept : native::InviteAnswer::Decline;
    auto const request = TRY(native::encode_chat_invite_answer(channel_index, answer));
    trace(fmt::format("{} party invitation for channel {}; members=[{}]; packet={}", accept ? "accepting" : "declining",
                      channel_index, members_text(party), to_hex(request)));
    TRY(link_.send(request));

    if (accept) {
        // The stage must change first, because `publish_status` does nothing in any other stage.
        party.stage = Stage::Accepted;
        return publish_status(party);
    }
    release(channel_index);
    return {};
}

CoreResult<> Party::leave()
{
    if (!shown_)
        return fail(CoreError::Native, "party channel is not joined");
    // The index is copied because `release` clears `shown_`. The party is dropped even if the
    // request then fails.
    auto const index = *shown_;
    release(index);
    return link_.send(native::encode_chat_leave(index));
}

bool Party::concerns(ChatJoin const& join) const
{
    // An answer with only an index can still be ours if the shown party has that index. A token or
    // channel name rules this out.
    bool const names_only_our_index =
        !join.channel_name_id && !join.token && join.channel_index && is_on(*join.channel_index);
    return join.success && (join.channel_type == channel_type::party || names_only_our_index);
}

bool Party::concerns(ChatMembership const& membership) const
{
    // A change with a party status identifies a party even if its index is still unknown.
    return parties_.contains(membership.channel_index) ||
           std::ranges::any_of(membership.changes, [](auto const& change) { return change.party_status.has_value(); });
}

std::uint64_t Party::on_invitation(std::uint8_t channel_index)
{
    auto& party = on(channel_index);
    if (!shown_)
        show(party);
    if (party.stage == Stage::Published)
        return party.number();
    // This must be read before the stage is overwritten. If the member list is complete and the
    // party was already past `Listed`, the invitation may belong to the next party on this index,
    // so it gets its own number. Otherwise it returns the number of the entry itself.
    bool const may_be_anothers = party.stage != Stage::Listed && party.roster_complete;
    party.stage = Stage::Invited;
    identify_local_member(party);
    return may_be_anothers ? party.later_numbers.emplace_back(draw_number()) : party.number();
}

CoreResult<> Party::on_join(ChatJoin const& join)
{
    auto const [index, member_handle] = TRY(chat_join_outcome(join));
    // This must be read before `show`, which makes this party the shown one.
    bool const is_new = !is_on(index);
    auto& party = on(index);
    show(party);
    party.local_member = member_handle;
    // Setting a published party back to `Accepted` would send its status again.
    if (party.stage != Stage::Published)
        party.stage = Stage::Accepted;
    TRY(publish_status(party));
    report_join_once(party);
    // Member changes that came while the party wasn't shown were stored but not reported, so the
    // roster is reported now.
    if (is_new && !party.members.empty())
        report_roster();
    return {};
}

CoreResult<> Party::on_membership(ChatMembership const& membership)
{
    auto const index = membership.channel_index;
    trace(fmt::format("party membership channel {} end={} changes=[{}]", index, membership.end_of_initial,
                      changes_text(membership)));
    // This may erase the entry, so it must run before `on` returns a reference to it.
    if (membership.end_of_initial)
        make_room_for_another(index);
    auto& party = on(index);
    if (!shown_)
        show(party);
    // Changes are applied to hidden parties too, so that their members are known when they are
    // shown. Only the events are held back.
    auto events = apply_membership_changes(party, membership, party_slot);
    if (is_on(index))
        people_.report(std::move(events));
    if (removes_the_user(membership, party)) {
        release(index);
        return {};
    }
    // The handle is looked up after the changes are applied, because they may bring in the member
    // marked as invited.
    identify_local_member(party);
    if (!is_on(index))
        return {};

    TRY(publish_status(party));
    // A published party always has a local member, which the join event dereferences.
    if (party.stage == Stage::Published)
        report_join_once(party);
    people_.refresh_slot(party);
    report_roster();
    return {};
}

/// Publishes the status once, as soon as the invitation is accepted and the user's member handle is known.
CoreResult<> Party::publish_status(Channel& party)
{
    if (party.stage != Stage::Accepted)
        return {};
    // Nothing is lost by returning here: the stage stays `Accepted`, and the next join or
    // membership record of the shown party tries again.
    if (!is_on(party.index) || !party.local_member) {
        trace(fmt::format("accepted party channel {}; waiting for the local member handle", party.index));
        return {};
    }
    auto const handle = *party.local_member;
    TRY(link_.send(native::encode_status_change(link_.protocol(), party.index, handle)));
    // The stage advances only after the request was sent, so a failed attempt can be repeated.
    party.stage = Stage::Published;
    trace(fmt::format("published party online status for member {} on channel {}", handle, party.index));
    return {};
}

void Party::release(std::uint8_t channel_index)
{
    parties_.erase(channel_index);
    if (is_on(channel_index))
        shown_.reset();
}

void Party::report_roster()
{
    link_.report(channel_roster(*channel(), party_slot));
}

Party::Channel& Party::on(std::uint8_t channel_index)
{
    auto const [place, is_new] = parties_.try_emplace(channel_index);
    auto& party = place->second;
    // The number is drawn once, together with the entry. Answers to the invitation refer to it
    // later.
    if (is_new) {
        party.key = ConversationKey::Party{draw_number()};
        party.index = channel_index;
    }
    return party;
}

std::uint64_t Party::draw_number() const
{
    return read_big_endian<std::uint64_t>(link_.random.bytes<8>());
}

/// The service lists a party's members once, so a second member list on the same index belongs to a new party. The new
/// party's invitation may have come before its list.
void Party::make_room_for_another(std::uint8_t channel_index)
{
    auto const former = parties_.find(channel_index);
    // The first member list finds no complete roster and passes. An accepted or published party is
    // kept even when a second list arrives.
    if (former == parties_.end() || !former->second.roster_complete || former->second.stage > Stage::Invited)
        return;
    // The numbers are moved out first, because `release` destroys the entry that holds them.
    auto const numbers = std::move(former->second.later_numbers);
    release(channel_index);
    if (!numbers.empty()) {
        auto& party = on(channel_index);
        // The newest number wins. With later numbers 7 and 9, the new party is open under 9, and
        // accepting 7 fails.
        party.key = ConversationKey::Party{numbers.back()};
        party.stage = Stage::Invited;
    }
}

/// Shows this party instead of the previous one. The previous party is dropped unless its invitation is still open.
void Party::show(Channel& party)
{
    // `shown_` changes first, so that releasing the former party below doesn't clear the new
    // choice.
    auto const former = std::exchange(shown_, party.index);
    if (!former || former == shown_)
        return;
    // `at` relies on the shown party having an entry, which holds because `release` drops both
    // together.
    auto const stage = parties_.at(*former).stage;
    if (stage != Stage::Invited && stage != Stage::Accepted)
        release(*former);
}

/// An invitation doesn't contain the user's handle. But if only one member is marked as invited, that is the user.
void Party::identify_local_member(Channel& party) const
{
    if (party.stage == Stage::Listed || party.local_member)
        return;
    auto const is_invited = [](auto const& member) { return member.second.party_status == PartyMemberStatus::Invited; };
    // With members 5 and 8 both invited, the user could be either, so the handle stays empty. If
    // only 5 is invited, it is taken.
    if (std::ranges::count_if(party.members, is_invited) != 1)
        return;
    auto const handle = std::ranges::find_if(party.members, is_invited)->first;
    party.local_member = handle;
    trace(fmt::format("identified invited local party member {} on channel {}", handle, party.index));
}

void Party::report_join_once(Channel& party)
{
    // The flag is set by the same call that tests it. Callers must make sure that the key and the
    // local member are set.
    if (!std::exchange(party.join_reported, true))
        link_.report(ChannelJoined{*party.key, std::nullopt, *party.local_member, party_slot});
}

void Party::trace(std::string_view message) const
{
    party_trace(link_.environment, message);
}

} // namespace sc2::chat
