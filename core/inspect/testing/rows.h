#pragma once
#include "core/inspect/inspected.h"

#include <span>
#include <string>

namespace inspect {

/// A line for each row, indented by its depth: "path = value (label) 11..21". A range that isn't exact reads "11~21",
/// and a region other than the payload is named behind it.
std::string rows_text(std::span<InspectedField const>);

/// The first row with this path, which must exist.
InspectedField const& row_at(InspectedRecord const&, std::string_view path);

/// The rows whose range leaves the record or their parent, or whose value is no UTF-8. Empty if there are none.
std::string stray_rows(InspectedRecord const&);

} // namespace inspect
