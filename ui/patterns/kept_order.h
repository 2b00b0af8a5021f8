#pragma once

#include "toolkit/element.h"
#include "ui/patterns/row_animation.h"

#include <map>

namespace ui {

/// Where a row of a list stands.
struct RowPlace {
    RowId id = 0;
    float height = 0;
    std::optional<size_t> row; ///< its index; none once it has gone, and its place is empty
};

/// The order of a list of people. While the user points at them nobody moves, so that a click meets whom it was aimed
/// at: whoever comes stands at the end, and whoever goes leaves an empty place. A pointer that has rested for long, or
/// where the list has appeared, aims at nobody. Another `content`, as by a filter that the user has typed, begins in
/// its own order.
class KeptOrder {
public:
    KeptOrder(toolkit::Id list, toolkit::Id content);

    /// For the element that holds the rows.
    toolkit::Element watch(toolkit::Element list) const;
    /// The rows come in the order that they have while the pointer is elsewhere.
    std::vector<RowPlace> arrange(std::vector<RowPlace>) const;

private:
    std::shared_ptr<bool> pointed_at_;
    toolkit::Id content_;
};

/// One of the rows of a column, which may differ in height.
struct KeptRow {
    RowId id = 0;
    float height = 0;
    toolkit::Element element;
};

toolkit::Element column_of(std::span<KeptRow const>, KeptOrder const&);

/// A number that stays theirs while the list is drawn, whoever comes and goes.
template <class Person>
RowId number_of(Person const& person, toolkit::Id list)
{
    auto const known = toolkit::element_state<std::map<Person, RowId>>(list);
    return known->try_emplace(person, known->size()).first->second;
}

} // namespace ui
