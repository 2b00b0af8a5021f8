#pragma once
#include "core/inspect/inspected.h"

#include <string_view>

namespace inspect {

/// Appends a row for a JSON document and for each value in it. `root` gives the first row's path, range, depth and
/// exactness, and the `value` that it shows if the document is an object.
/// Returns false, and appends nothing, if the text is not JSON or has more than 128 levels.
[[nodiscard]] bool push_json_fields(InspectedFields&, InspectedField const& root, std::string_view json);

} // namespace inspect
