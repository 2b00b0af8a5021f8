/*
 * Keeps the pending invitations and the transcript lines about them in step. A received invitation
 * enters one list under a new id, and a party invitation also gets a line in the selected tab that
 * carries this id. An answer finds the invitation by its id, sends the matching command, and then
 * writes the outcome into the transcript lines with the same id. Withdrawing and joining change
 * the lines alone by other fields, through the same search over the open tabs.
 */
#include "app/products/sc2/actions/invitations.h"

#include "app/chat/typing.h"
#include "app/products/sc2/actions/transcript.h"

#include <algorithm>

namespace app {
namespace {

constexpr std::ptrdiff_t max_group_invitations = 3;
constexpr std::ptrdiff_t max_party_invitations = 32;

/// Adds the invitation and returns its id. If there are too many of the same kind, drops the oldest of them.
std::uint64_t add(Sc2UiState& ui, PendingInvitation invitation, std::ptrdiff_t most_of_its_kind)
{
    auto& list = ui.pending_invitations;
    // Compares the variant index, so groups and parties are limited separately. A fourth group
    // card pushes out the first group card and leaves the parties alone. New entries go to the
    // back, so the first match is the oldest.
    auto const of_its_kind = [kind = invitation.kind.index()](auto const& other) { return other.kind.index() == kind; };
    if (std::ranges::count_if(list, of_its_kind) >= most_of_its_kind)
        list.erase(std::ranges::find_if(list, of_its_kind));

    invitation.invitation_id = ui.next_invitation_id++;
    return list.emplace_back(std::move(invitation)).invitation_id;
}

SessionCommand answer_to(PendingInvitation const& invitation, bool accept)
{
    if (auto const* group = invitation.group())
        return SessionCommand::AnswerClubInvitation{.invitation_id = group->id, .accept = accept};
    // An invitation that is not from a group must hold a Party here, as std::get throws otherwise.
    auto const& [slot, party] = std::get<PendingInvitation::Party>(invitation.kind);
    return SessionCommand::AnswerPartyInvitation{accept, slot, party};
}

// `field` is a pointer to a member of the line, which lets callers search by invitation id, party
// or current outcome. The search doesn't stop at the first match, so several lines can change.
void record_outcome(Sc2UiState& ui, auto field, auto wanted, InvitationOutcome outcome)
{
    for (auto& channel : ui.tabs.open)
        for (auto& entry : channel.transcript.entries)
            if (auto* const line = entry.as<TranscriptEntry::PartyInvitation>(); line && line->*field == wanted)
                line->outcome = outcome;
}

} // namespace

void receive_invitation(OmbrivantelView& view, sc2::chat::ClubInvitation const& event)
{
    auto& ui = *view.sc2_ui;
    // An answered card doesn't count, so the same group can invite again while its old card is
    // still in the list.
    auto const has_its_card = [&event](PendingInvitation const& other) {
        return other.group() && other.group()->id == event.club_id && !other.answered();
    };
    if (std::ranges::none_of(ui.pending_invitations, has_its_card))
        add(ui, {.target_name = ui.groups.name_of(event.club_id), .kind = PendingInvitation::Group{event.club_id}},
            max_group_invitations);
}

void receive_invitation(OmbrivantelView& view, sc2::chat::PartyInvitation const& event)
{
    auto const id =
        add(*view.sc2_ui, {event.inviter, "a party", PendingInvitation::Party{event.channel_index, event.party}},
            max_party_invitations);
    // Without a selected tab, the invitation is in the list but has no transcript line.
    if (auto* const channel = view.sc2_ui->selected_channel())
        push_transcript_entry(view, *channel,
                              TranscriptEntry::PartyInvitation{event.inviter.value_or(std::string(unnamed_player)),
                                                               "invites you to a party", id, event.party});
}

void answer_invitation(OmbrivantelView& view, std::uint64_t invitation_id, bool accept)
{
    auto& ui = *view.sc2_ui;
    auto const invitation = std::ranges::find(ui.pending_invitations, invitation_id, &PendingInvitation::invitation_id);
    if (invitation == ui.pending_invitations.end())
        return append_notice(view, "That invitation is no longer open.");
    // An answered invitation stays in the list for a while, so a second click can still find it.
    // It must not send a second answer.
    if (invitation->answered())
        return;

    view.sc2_session().send(answer_to(*invitation, accept));
    if (accept && ui.inputs.composer->text().empty())
        pause_composer(view); // The next line may be meant for the party or group.
    invitation->remove_at = view.now() + PendingInvitation::leaving_time;
    record_outcome(ui, &TranscriptEntry::PartyInvitation::invitation_id, invitation_id,
                   accept ? InvitationOutcome::Accepted : InvitationOutcome::Declined);
}

void withdraw_invitations(Sc2UiState& ui)
{
    ui.pending_invitations.clear();
    // Matching on Pending leaves lines that already say Accepted, Declined or Joined as they are.
    record_outcome(ui, &TranscriptEntry::PartyInvitation::outcome, InvitationOutcome::Pending,
                   InvitationOutcome::Withdrawn);
}

void mark_party_joined(OmbrivantelView& view, std::uint64_t party)
{
    // Matches the party and not the invitation id, so repeated invitations to one party change
    // together.
    record_outcome(*view.sc2_ui, &TranscriptEntry::PartyInvitation::party, party, InvitationOutcome::Joined);
}

} // namespace app
