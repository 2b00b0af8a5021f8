#pragma once

#include "app/protocol_viewer/model/pane_layout.h"
#include "ui/foundation/text_input.h"

namespace app::protocol_viewer {

/// The keyboard follows the pointer: what is typed over a pane searches it, and the arrows move through its rows.
class PaneFocus {
public:
    ui::TextInputView& search(Pane pane) const { return pane == Pane::Records ? *record_search_ : *field_search_; }
    /// The one last entered.
    Pane keys_pane() const { return keys_pane_; }
    std::optional<Pane> hovered_pane() const { return hovered_pane_; }

    void enter(Pane, toolkit::Window&);
    void follow_pointer(std::optional<Pane> under_it, toolkit::Window&);

    /// Holds the focus while no search box does.
    toolkit::FocusHandle const root = toolkit::new_focus();

private:
    std::shared_ptr<ui::TextInputView> const record_search_ = ui::TextInputView::create("Search records");
    std::shared_ptr<ui::TextInputView> const field_search_ = ui::TextInputView::create("Search properties");
    Pane keys_pane_ = Pane::Records;
    std::optional<Pane> hovered_pane_;
};

} // namespace app::protocol_viewer
