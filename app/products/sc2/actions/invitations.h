#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/state/client_view.h"

namespace app {

/// A group gets one card, however often it invites; three are kept.
void receive_invitation(OmbrivantelView&, sc2::chat::ClubInvitation const&);
/// A party's invitation gets a line in the selected tab.
void receive_invitation(OmbrivantelView&, sc2::chat::PartyInvitation const&);

/// Only the first answer counts.
void answer_invitation(OmbrivantelView&, std::uint64_t invitation_id, bool accept);

/// The user is in the party of that number, which its invitation says from now on.
void tell_of_party(OmbrivantelView&, std::uint64_t party);

} // namespace app
