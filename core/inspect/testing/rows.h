#pragma once
#include "core/inspect/inspected.h"

#include <span>
#include <string>

namespace inspect {

/// Writes a line for each row, indented by its depth: "path = value (label) 11..21". An inexact range is written
/// "11~21", and a region other than the payload is named at the end.
std::string rows_text(std::span<InspectedField const>);

/// The first row with this path, which must exist.
InspectedField const& row_at(InspectedRecord const&, std::string_view path);

/// Returns the rows whose range exceeds the record or their parent, or whose value is not UTF-8. Empty if all rows are
/// valid.
std::string stray_rows(InspectedRecord const&);

} // namespace inspect
