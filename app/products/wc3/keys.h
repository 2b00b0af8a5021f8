#pragma once

#include "app/state/client_view.h"

namespace app {

/// Answers whether the key was taken.
bool handle_wc3_key(OmbrivantelView&, toolkit::Event const&);

/// The user picks the tab, and takes along what they are typing.
void pick_tab(OmbrivantelView&, std::size_t position, bool with_draft = true);
/// Shows the neighbour of a tab that closes. The user has yet to say whether to talk there.
void fall_back_to_hall(OmbrivantelView&, std::size_t position);

} // namespace app
