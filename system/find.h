#pragma once

#include <algorithm>
#include <functional>

// All three functions return null if nothing is found.

/// The first item for which `fits` holds.
auto* first_where(auto&& items, auto const& fits)
{
    auto const found = std::ranges::find_if(items, fits);
    return found == items.end() ? nullptr : &*found;
}

/// The first item whose `projection` is `value`.
auto* first_with(auto&& items, auto const& value, auto const& projection)
{
    return first_where(items, [&](auto const& item) { return std::invoke(projection, item) == value; });
}

/// The map's value for `key`.
auto* find_value(auto& map, auto const& key)
{
    auto const found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}
