#pragma once

#include "core/inspect/inspected.h"

namespace app::protocol_viewer {

/// The last step of a path: "m_body" of "payload.m_body", "[3]" of "members[3]".
std::string_view field_display_label(std::string_view path);

/// Explains what a field means, judging by its type, path and name.
std::string_view field_description(inspect::InspectedField const&, bool has_children);

/// The description, and a sentence on how and where the field is encoded.
std::string field_explanation(inspect::InspectedField const&, bool has_children);

/// "bits [3, 11)", or "within [3, 11)" if the range is not exact.
std::string range_text(inspect::InspectedField const&);

} // namespace app::protocol_viewer
