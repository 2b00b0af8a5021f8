#pragma once

#include "ui/products/buttons.h"
#include "ui/products/modal/modal.h"

// The parts from which all dialogs build the content of their modals.

namespace ui::modal {

/// The space between a panel's sides and its body.
inline constexpr float body_margin = 32;

/// A `panel` with a title row, such as `title` makes, above a `body`.
toolkit::Element titled_panel(Style const&, ModalTextureCache&, toolkit::Element title_row, toolkit::Element body);
/// The close button beside the title of a `titled_panel`.
toolkit::Element close_button(toolkit::Id, ProductKind, toolkit::Listener close);

/// The column below the title. It centres its children and sets the style of their text.
toolkit::Element body(ProductKind);

toolkit::Element headline(ProductKind, std::string_view, Dressing = Dressing::Normal);
toolkit::Element side_note(ProductKind, std::string_view);
/// The game's own words for a lost connection.
toolkit::Element lost_connection_caption(ProductKind);

/// A dark ground with a thin edge.
toolkit::Element box(ProductKind);
toolkit::Element progress_bar(ProductKind, float fraction);

/// Takes the free height of a column and scrolls `content` in it. The scroll offset is kept under the id.
toolkit::Element scrolling(toolkit::Id, ProductKind, toolkit::Element content);
/// A message that is centred if it fits, and scrolls otherwise.
toolkit::Element scrolling_message(toolkit::Id, ProductKind, std::string_view);

/// A `modal_action_button` of the usual size. A disabled one gets no listener.
toolkit::Element button(toolkit::Id, ProductKind, std::string_view label, ButtonVariant, toolkit::Listener act);
toolkit::Element button_row(toolkit::Items<toolkit::Element> buttons);

} // namespace ui::modal
