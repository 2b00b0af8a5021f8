#pragma once

#include "app/state/client_view.h"

namespace app {

/// The modal that shows the user's clan.
toolkit::Element render_clan_hall(OmbrivantelView&, toolkit::Window&);

} // namespace app
