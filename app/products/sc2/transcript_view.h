#pragma once

#include "toolkit/element.h"

namespace app {

struct OmbrivantelView;
struct OpenChannel;

/// Whether a column shows the selected conversation, or the kept copy of the one that is being left.
enum class Showing : uint8_t { Live, Snapshot };

/// The transcript of a conversation, covering its parent. Without a conversation it tells how to get one.
toolkit::Element render_transcript(OmbrivantelView&, OpenChannel const*, Showing);

} // namespace app
