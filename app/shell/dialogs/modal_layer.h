#pragma once

#include "app/state/client_view.h"
#include "ui/products/modal/contents.h"

namespace app::dialogs {

/// All that tells one dialog from another.
struct Dialog {
    toolkit::Id cover_id, panel_id;
    toolkit::Size size; ///< One of a few: the frame's pictures are kept for each size.
    ui::Dressing dressing = ui::Dressing::Normal;
    bool closing = false;
    toolkit::Element title; ///< `ui::modal::title`, or `alarm_title`.
    toolkit::Element body;  ///< Begins as `ui::modal::body`.

    /// With this it has a close glyph, and a press beside the panel closes it too.
    std::optional<toolkit::Id> close_id;
    bool lets_through = false; ///< A press beside the panel goes on to the game beneath.
};

/// Covers the screen and holds the dialog in its middle, in the style of the view's `dialog_product`. The window can
/// still be moved and closed.
toolkit::Element modal_layer(OmbrivantelView&, toolkit::Window&, Dialog const&);

/// The `roomy` size where that leaves the title bar free, else one that does so in the smallest window.
toolkit::Size size_to_fit(toolkit::Window const&, toolkit::Size roomy);

} // namespace app::dialogs
