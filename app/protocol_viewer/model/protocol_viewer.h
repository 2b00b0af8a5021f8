#pragma once

#include "app/protocol_viewer/model/byte_grid.h"
#include "app/protocol_viewer/model/field_tree.h"
#include "app/protocol_viewer/model/pane_focus.h"
#include "app/protocol_viewer/model/record_list.h"

namespace inspect {
class CaptureStore;
}

namespace app::protocol_viewer {

/// The state of one viewer window, and the actions that affect several of its parts.
class ProtocolViewer {
public:
    /// Shows the records of the store, or samples until there are any. The store must outlive the viewer.
    explicit ProtocolViewer(inspect::CaptureStore&);
    ProtocolViewer(ProtocolViewer const&) = delete;

    /// Adds the records captured since the last call. Returns whether the window has to be redrawn.
    bool refresh();
    bool paused() const { return paused_; }
    // The store is shared, so pausing and clearing also affect which records other viewers get from now on.
    void toggle_pause();
    void clear_records();

    void select_record(std::size_t index);
    /// Selects the field, and scrolls its row, bits and bytes into view.
    void select_field(std::size_t index);
    void toggle_field(std::size_t index);
    void select_field_at_bit(std::uint64_t bit);

    /// Returns whether the pane has used the key.
    bool navigate(Pane, std::string_view key);
    void clear_search(Pane);

    ByteGrid bit_grid() const { return ByteGrid::bitstream(panes.middle_width()); }
    ByteGrid byte_grid() const { return ByteGrid::payload(panes.middle_width()); }

    RecordList records;
    FieldTree tree;
    PaneLayout panes;
    PaneFocus focus;
    toolkit::Scroll const bit_scroll = toolkit::new_scroll();
    toolkit::Scroll const byte_scroll = toolkit::new_scroll();
    std::optional<toolkit::Point> pointer_on_bits;

private:
    std::vector<inspect::InspectedRecord> read_news();
    bool forget_account_that_left();
    void empty_list();
    void apply_search(Pane);
    bool navigate_records(std::string_view key);
    bool navigate_fields(std::string_view key);
    void reveal_selected_bits();

    inspect::CaptureStore& store_;
    std::uint64_t account_;
    /// The last record read. Records that can't be decoded count too, so that no record is read twice.
    std::optional<std::uint64_t> last_examined_;
    bool live_ = false;
    bool paused_;
};

} // namespace app::protocol_viewer
