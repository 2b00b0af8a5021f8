#pragma once

#include <compare>
#include <string>
#include <string_view>

// How every list of people is narrowed and ordered.

namespace ui {

/// What the user typed into a filter, trimmed and in lower case. Make it once for a whole list.
std::string filter_query(std::string_view typed);

/// Whether a name contains a `filter_query`, whatever the case of its letters.
bool matches_filter(std::string_view name, std::string_view query);

/// Flagged people come after the others; then the names decide, first without regard to case.
std::strong_ordering compare_people(bool a_flag, std::string_view a_name, bool b_flag, std::string_view b_name);

} // namespace ui
