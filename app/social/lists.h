#pragma once

#include "app/state/client_view.h"

namespace app {

/// The active game's conversations under WHISPERS, and under FRIENDS its friends who have none: a column of rows.
toolkit::Element render_social_lists(OmbrivantelView&);

} // namespace app
