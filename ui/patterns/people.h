#pragma once

#include <string>
#include <string_view>

// The name filter of all lists of people.

namespace ui {

/// What the user typed into a filter, trimmed and in lower case. Compute the query once for a whole list.
std::string filter_query(std::string_view typed);

/// Whether a name contains a `filter_query`, in upper or lower case.
bool matches_filter(std::string_view name, std::string_view query);

} // namespace ui
