#pragma once

#include "toolkit/element.h"

namespace app::protocol_viewer {

class ProtocolViewer;

inline constexpr float field_row_height = 28;

/// Name, value, type and range of a field of the open record.
toolkit::Element render_field_row(ProtocolViewer&, std::size_t index);

} // namespace app::protocol_viewer
