#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// Adds a card, unless the group already has one. Only the newest three cards are kept.
void receive_invitation(OmbrivantelView&, sc2::chat::ClubInvitation const&);
/// Adds the invitation to the transcript of the selected tab.
void receive_invitation(OmbrivantelView&, sc2::chat::PartyInvitation const&);

/// Sends the answer. An invitation can be answered only once.
void answer_invitation(OmbrivantelView&, std::uint64_t invitation_id, bool accept);

/// After the end of a session: removes the cards, and shows in the transcripts that the invitations are no longer open.
void withdraw_invitations(Sc2UiState&);

/// Shows in the transcripts that the user has joined the party of this invitation.
void mark_party_joined(OmbrivantelView&, std::uint64_t party);

} // namespace app
