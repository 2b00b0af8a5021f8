#pragma once

#include "toolkit/element.h"

// The lists of the open record's bits and bytes, with the selected field marked and the hovered one echoed.

namespace app::protocol_viewer {

class ProtocolViewer;

/// A tile of eight cells for each byte, the least significant bit first.
toolkit::Element bit_list(ProtocolViewer&);

/// Bytes in hexadecimal, and beside them as characters.
toolkit::Element byte_list(ProtocolViewer const&);

} // namespace app::protocol_viewer
