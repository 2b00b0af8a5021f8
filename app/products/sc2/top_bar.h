#pragma once

#include "toolkit/window.h"
#include "ui/products/sc2/person.h"

namespace app {

struct OmbrivantelView;
struct Sc2UiState;

/// The user's own portrait, if the selected conversation knows it; else a placeholder.
ui::sc2::PortraitImage account_portrait(Sc2UiState const&);

/// The account button, a tab for each conversation but the party, room to drag the window by, and its buttons.
toolkit::Element render_sc2_top_bar(OmbrivantelView&, toolkit::Window&);

} // namespace app
