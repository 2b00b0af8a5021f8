#pragma once

#include "app/state/client_view.h"
#include "ui/products/modal/contents.h"

namespace app::dialogs {

/// The parts in which dialogs differ.
struct Dialog {
    toolkit::Id cover_id, panel_id;
    toolkit::Size size; ///< Use few different sizes: the frame's textures are cached per size.
    ui::Dressing dressing = ui::Dressing::Normal;
    bool closing = false;
    toolkit::Element title; ///< `ui::modal::title`, or `alarm_title`.
    toolkit::Element body;  ///< Made with `ui::modal::body`.

    /// If set, the dialog has a close button with this id, and a press outside the panel closes the dialog too.
    std::optional<toolkit::Id> close_id;
    bool lets_through = false; ///< A press outside the panel also reaches the game beneath.
};

/// Covers the screen and shows the dialog in its middle, in the style of the view's `dialog_product`. The window can
/// still be moved and closed.
toolkit::Element modal_layer(OmbrivantelView&, toolkit::Window&, Dialog const&);

/// Returns `roomy` if that size leaves the title bar free, or else a size that does so in the smallest window.
toolkit::Size size_to_fit(toolkit::Window const&, toolkit::Size roomy);

} // namespace app::dialogs
