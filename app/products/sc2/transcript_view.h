#pragma once

#include "toolkit/element.h"

namespace app {

struct OmbrivantelView;
struct OpenChannel;

/// Whether a column draws the selected conversation, or the copy of the previous one that fades out after a tab switch.
enum class Showing : uint8_t { Live, Snapshot };

/// The transcript of a conversation. Without a conversation, a hint how to join a channel. Covers the parent element.
toolkit::Element render_transcript(OmbrivantelView&, OpenChannel const*, Showing);

} // namespace app
