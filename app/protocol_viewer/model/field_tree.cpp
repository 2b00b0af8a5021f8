/*
 * Keeps track of which fields of a record are listed, selected, hovered and folded. The fields are
 * a flat list in which descendants directly follow their ancestor with a greater depth, so
 * parents, children and subtrees are found by comparing depths. Opening another record, folding
 * and filtering each compute the visible rows anew and hand them to `rows`. The selection is an
 * index into the fields, not a position among the rows.
 */
#include "app/protocol_viewer/model/field_tree.h"

#include "system/unicode.h"

#include <fmt/core.h>

namespace app::protocol_viewer {
namespace {

using inspect::InspectedField;

bool matches(InspectedField const& field, std::string const& query)
{
    auto const text = unicode::to_lower(fmt::format("{} {} {}", field.path, field.type_label, field.value));
    return text.find(query) != text.npos;
}

} // namespace

std::span<InspectedField const> FieldTree::fields() const
{
    return record_ ? record_->fields : std::span<InspectedField const>();
}

bool FieldTree::has_children(std::size_t index) const
{
    return index + 1 < fields().size() && fields()[index + 1].depth > fields()[index].depth;
}

bool FieldTree::is_collapsed(std::size_t index) const
{
    // Folding is remembered by path, so it carries over to another record with the same path. A
    // field without children doesn't count as collapsed, even if its path is in the set.
    return has_children(index) && collapsed_fields_.contains(fields()[index].path);
}

InspectedField const* FieldTree::selected() const
{
    return fields().empty() ? nullptr : &fields()[selected_field_];
}

BitRange FieldTree::selected_bits() const
{
    return selected() ? BitRange::of(*selected()) : BitRange{};
}

BitRange FieldTree::hovered_bits() const
{
    // Hovering over the selected field gives no bits, so the same bits are not reported as both
    // selected and hovered.
    return hovered_field && hovered_field != selected_field_ ? BitRange::of(fields()[*hovered_field]) : BitRange{};
}

void FieldTree::open(std::shared_ptr<inspect::InspectedRecord const> record)
{
    hovered_field.reset();
    if (record == record_)
        return;
    record_ = std::move(record);
    cover_ = BitCover(fields());
    // `selected` uses the index unchecked, so it has to fit the new record: 7 becomes 4 if there
    // are just five fields.
    selected_field_ = fields().empty() ? 0 : std::min(selected_field_, fields().size() - 1);
    rows.replace(visible_field_rows());
}

void FieldTree::select(std::size_t index)
{
    selected_field_ = index;
    if (auto const position = rows.position_of(index))
        rows.scroll->to_item(*position);
}

void FieldTree::toggle(std::size_t index, Instant now)
{
    selected_field_ = index;
    // `erase` returns 0 if the path was not in the set, and only then is it inserted, so each call
    // flips the state.
    if (auto const& path = fields()[index].path; !collapsed_fields_.erase(path))
        collapsed_fields_.insert(path);
    slide_rows(now);
}

void FieldTree::set_filter(std::string_view text, Instant now)
{
    // `matches` lowers the field's text, so the query must be lowered too, or one with capitals
    // would find nothing.
    query_ = unicode::to_lower(text);
    slide_rows(now);
}

bool FieldTree::move_selection(Step step)
{
    auto const index = rows.take(step, selected_field_);
    selected_field_ = index.value_or(selected_field_);
    return index.has_value();
}

bool FieldTree::collapse_or_parent(Instant now)
{
    if (has_children(selected_field_) && !is_collapsed(selected_field_)) {
        toggle(selected_field_, now);
        return true;
    }
    // The nearest field above with a smaller depth is the parent. `above` stays one past the field
    // being examined, so the unsigned index can't drop below zero.
    for (auto above = selected_field_; above > 0; --above) {
        if (fields()[above - 1].depth < selected()->depth) {
            select(above - 1);
            return true;
        }
    }
    return false;
}

bool FieldTree::expand_or_first_child(Instant now)
{
    if (!has_children(selected_field_))
        return false;
    if (is_collapsed(selected_field_))
        toggle(selected_field_, now);
    else
        select(selected_field_ + 1);
    return true;
}

std::vector<ui::RowId> FieldTree::visible_field_rows() const
{
    return is_filtered() ? matches_with_ancestors() : unfolded_rows();
}

std::vector<ui::RowId> FieldTree::unfolded_rows() const
{
    auto const all = fields();
    std::vector<ui::RowId> shown;
    for (std::size_t next = 0; next < all.size();) {
        auto const index = next++;
        shown.push_back(index);
        if (is_collapsed(index))
            while (next < all.size() && all[next].depth > all[index].depth)
                ++next;
    }
    return shown;
}

std::vector<ui::RowId> FieldTree::matches_with_ancestors() const
{
    auto const all = fields();
    std::vector<ui::RowId> shown;
    std::vector<ui::RowId> unshown_line; // the current field and its ancestors, except those in `shown`
    for (std::size_t index = 0; index < all.size(); ++index) {
        while (!unshown_line.empty() && all[unshown_line.back()].depth >= all[index].depth)
            unshown_line.pop_back();
        unshown_line.push_back(index);
        if (matches(all[index], query_)) {
            // With depths 0, 1, 1 and a match on the last field alone, the second has been popped,
            // and rows 0 and 2 are shown. Clearing the line keeps an ancestor from being added
            // twice: a further match directly below field 0 adds only itself.
            shown.insert(shown.end(), unshown_line.begin(), unshown_line.end());
            unshown_line.clear();
        }
    }
    return shown;
}

void FieldTree::slide_rows(Instant now)
{
    rows.slide_to(visible_field_rows(), now);
    // A removed row gets no event when the pointer leaves.
    if (hovered_field && !rows.position_of(*hovered_field))
        hovered_field.reset();
}

} // namespace app::protocol_viewer
