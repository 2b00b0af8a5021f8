#pragma once

#include "app/state/client_view.h"

namespace app::settings_pages {

/// A tile for each background that can be chosen for the chat of `game`.
toolkit::Element backgrounds(OmbrivantelView&, ProductKind game);

/// The three switches and the Live link.
toolkit::Element chat_and_live(OmbrivantelView&);

/// The help text for the row or tile under the pointer.
struct Help {
    std::string_view title, sentence;
};

/// `hover_id` is a value of `Settings::hovered_setting`.
Help help_for(std::size_t hover_id);

} // namespace app::settings_pages
