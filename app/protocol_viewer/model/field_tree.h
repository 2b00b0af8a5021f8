#pragma once

#include "app/protocol_viewer/model/bit_cover.h"
#include "app/protocol_viewer/model/shown_rows.h"

#include <set>

namespace app::protocol_viewer {

/// The fields of the open record as a tree that can be folded and searched. Opening another record keeps
/// folds and search.
class FieldTree {
public:
    std::shared_ptr<inspect::InspectedRecord const> const& record() const { return record_; }
    std::span<inspect::InspectedField const> fields() const;
    BitCover const& cover() const { return cover_; }
    bool has_children(std::size_t index) const;
    bool is_collapsed(std::size_t index) const;
    bool is_filtered() const { return !query_.empty(); }

    std::size_t selected_index() const { return selected_field_; }
    /// Null if there are no fields.
    inspect::InspectedField const* selected() const;
    BitRange selected_bits() const;
    /// The bits of the hovered field; empty if that field is selected.
    BitRange hovered_bits() const;

    /// Shows this record, or none. Keeps the selected index, or selects the last field if there are fewer.
    void open(std::shared_ptr<inspect::InspectedRecord const>);
    void select(std::size_t index);
    /// Selects the field, and folds or unfolds it.
    void toggle(std::size_t index, Instant now);
    void set_filter(std::string_view, Instant now);

    // These functions return whether the tree has used the key.
    bool move_selection(Step);
    bool collapse_or_parent(Instant now);
    bool expand_or_first_child(Instant now);

    ShownRows rows;
    std::optional<std::size_t> hovered_field;

private:
    std::vector<ui::RowId> visible_field_rows() const;
    std::vector<ui::RowId> unfolded_rows() const;
    std::vector<ui::RowId> matches_with_ancestors() const;
    void slide_rows(Instant now);

    std::shared_ptr<inspect::InspectedRecord const> record_;
    BitCover cover_;
    std::size_t selected_field_ = 0;
    std::string query_;                      ///< in lower case
    std::set<std::string> collapsed_fields_; ///< by path
};

} // namespace app::protocol_viewer
