#pragma once

#include "toolkit/element.h"

// The rows of the open record's bits and bytes, with the selected field marked and the hovered one echoed.

namespace app::protocol_viewer {

class ProtocolViewer;

/// A tile of eight cells for each byte, the least significant bit first.
toolkit::Element bit_row(ProtocolViewer&, std::size_t row);

/// Bytes in hexadecimal, and beside them as characters.
toolkit::Element byte_row(ProtocolViewer const&, std::size_t row);

} // namespace app::protocol_viewer
