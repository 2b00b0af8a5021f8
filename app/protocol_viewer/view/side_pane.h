#pragma once

#include "app/protocol_viewer/model/protocol_viewer.h"

// What the pane of records and the pane of fields have in common.

namespace app::protocol_viewer {

/// A column with these parts, outlined while the pointer is over the pane.
toolkit::Element side_pane(ProtocolViewer const&, Pane, toolkit::Items<toolkit::Element> parts);

/// A press on the element gives the pane the keyboard focus.
toolkit::Element entering(toolkit::Element, ProtocolViewer&, Pane);

toolkit::Element render_search_box(ProtocolViewer&, Pane);

/// Fills the rest of the pane. `row` is given an index, and called only for the rows in view.
toolkit::Element row_list(toolkit::Id, ShownRows const&, float row_height,
                          toolkit::Fn<toolkit::Element(std::size_t)> row);

/// The beginning of a text. Peers can send very long texts, and shaping 64 KiB would stall the window.
std::string excerpt(std::string_view);

/// One line, with an ellipsis where it doesn't fit.
toolkit::Element cut_line(std::string_view);

} // namespace app::protocol_viewer
