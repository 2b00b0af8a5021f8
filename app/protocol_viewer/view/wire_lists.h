#pragma once

#include "toolkit/element.h"

// The lists of the open record's bits and bytes, in which the selected and the hovered field are highlighted.

namespace app::protocol_viewer {

class ProtocolViewer;

/// A tile of eight cells for each byte, the least significant bit first.
toolkit::Element bit_list(ProtocolViewer&);

/// The bytes in hexadecimal, with their characters beside them.
toolkit::Element byte_list(ProtocolViewer const&);

} // namespace app::protocol_viewer
