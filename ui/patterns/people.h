#pragma once

#include <string>
#include <string_view>

// How every list of people is narrowed.

namespace ui {

/// What the user typed into a filter, trimmed and in lower case. Make it once for a whole list.
std::string filter_query(std::string_view typed);

/// Whether a name contains a `filter_query`, whatever the case of its letters.
bool matches_filter(std::string_view name, std::string_view query);

} // namespace ui
