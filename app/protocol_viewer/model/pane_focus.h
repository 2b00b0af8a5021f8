#pragma once

#include "app/protocol_viewer/model/pane_layout.h"
#include "ui/foundation/text_input.h"

namespace app::protocol_viewer {

/// Sends the keys to the pane under the pointer: typed text searches the pane, and arrow keys move through its rows.
class PaneFocus {
public:
    ui::TextInputView& search(Pane pane) const { return pane == Pane::Records ? *record_search_ : *field_search_; }
    /// The pane that receives the keys: the one that was last entered.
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
