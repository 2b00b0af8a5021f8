#pragma once

#include "toolkit/element.h"
#include "ui/patterns/row_animation.h"

#include <map>

namespace ui {

/// A place in a list, and the row that stands there.
struct RowPlace {
    RowId id = 0;
    float height = 0;
    std::optional<size_t> row; ///< index of the row; none if the row was removed, which leaves its place empty
};

/// Keeps the rows of a list of people in place while the user points at the list, so that a click hits the intended
/// person. New rows are added at the end, and removed rows leave an empty place. The rows may move if the pointer has
/// rested for a minute, or has not moved since the list appeared. A list with another `content` id, for example after a
/// change of its filter, starts in sorted order.
class KeptOrder {
public:
    KeptOrder(toolkit::Id list, toolkit::Id content);

    /// Adds the pointer listeners to the element that holds the rows.
    toolkit::Element watch(toolkit::Element list) const;
    /// Takes the sorted rows, and returns them in the order to draw.
    std::vector<RowPlace> arrange(std::vector<RowPlace>) const;

private:
    std::shared_ptr<bool> pointed_at_;
    toolkit::Id content_;
};

/// A row for `column_of`, whose rows may differ in height.
struct KeptRow {
    RowId id = 0;
    float height = 0;
    toolkit::Element element;
};

toolkit::Element column_of(std::span<KeptRow const>, KeptOrder const&);

/// Returns an id that belongs to this person for as long as the list is drawn.
template <class Person>
RowId row_id_of(Person const& person, toolkit::Id list)
{
    auto const known = toolkit::element_state<std::map<Person, RowId>>(list);
    return known->try_emplace(person, known->size()).first->second;
}

} // namespace ui
