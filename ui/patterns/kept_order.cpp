#include "ui/patterns/kept_order.h"

#include "toolkit/window.h"

#include <unordered_map>

namespace ui {

using namespace toolkit;

namespace {

/// A pointer that has rested for longer no longer keeps the rows in place.
constexpr auto longest_rest = 1min;

} // namespace

KeptOrder::KeptOrder(Id list, Id content) : pointed_at_(element_state<bool>(list)), content_(content)
{
    *pointed_at_ &= current_window().now() - current_window().last_pointed() <= longest_rest;
}

Element KeptOrder::watch(Element list) const
{
    if (!*pointed_at_)
        for (auto const aiming : {Event::Move, Event::Wheel})
            list.on(aiming, [pointed_at = pointed_at_] { *pointed_at = true; });
    return list.on_hover([pointed_at = pointed_at_] { *pointed_at = false; });
}

std::vector<RowPlace> KeptOrder::arrange(std::vector<RowPlace> rows) const
{
    if (!*pointed_at_)
        return rows;
    // The toolkit drops this state after a frame that does not use it. That ends the kept order.
    auto const places = element_state<std::vector<RowPlace>>(content_);
    std::unordered_map<RowId, size_t> others;
    for (auto const& place : rows)
        others.emplace(place.id, *place.row);
    for (auto& place : *places) {
        auto const found = others.extract(place.id);
        place.row = found ? std::optional(found.mapped()) : std::nullopt;
    }
    std::ranges::copy_if(rows, std::back_inserter(*places),
                         [&](RowPlace const& place) { return others.contains(place.id); });
    return *places;
}

Element column_of(std::span<KeptRow const> rows, KeptOrder const& order)
{
    std::vector<RowPlace> places;
    for (auto const& row : rows)
        places.push_back({row.id, row.height, places.size()});
    auto const column = order.watch(div());
    for (auto const& place : order.arrange(std::move(places)))
        column.child((place.row ? rows[*place.row].element : div()).h(place.height));
    return column;
}

} // namespace ui
