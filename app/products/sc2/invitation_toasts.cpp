/*
 * Turns the pending group invitations in the UI state into a stack of cards, in list order. A
 * card's answer goes back through answer_invitation under the invitation's id.
 */
#include "app/products/sc2/invitation_toasts.h"

#include "app/products/sc2/actions/invitations.h"
#include "ui/products/sc2/invitation_toast.h"

namespace app {

using namespace toolkit;

namespace {

// The invitation must be for a group, since group() is null for a party.
Element render_invitation_toast(OmbrivantelView& view, PendingInvitation const& invitation)
{
    ConversationKey const group = ConversationKey::Club{invitation.group()->id};
    // The callback captures this copy, not the invitation, which may be gone from the list when
    // the user clicks.
    auto const id = invitation.invitation_id;
    return ui::sc2::InvitationToast{
        .invitation_id = id,
        .inviter = invitation.inviter_name.value_or(std::string(unnamed_player)),
        .group = invitation.target_name.value_or(group.fallback_title()),
        .answered = invitation.answered(),
        .leaving_time = PendingInvitation::leaving_time,
        .on_answer = [view = &view, id](bool accept) { answer_invitation(*view, id, accept); },
    }
        .render();
}

} // namespace

Element render_invitation_toasts(OmbrivantelView& view)
{
    std::vector<Element> cards;
    for (auto const& invitation : view.sc2_ui->pending_invitations)
        if (invitation.group())
            cards.push_back(render_invitation_toast(view, invitation));
    return cards.empty() ? Element() : ui::sc2::toast_stack().children(cards);
}

} // namespace app
