#pragma once
#include <cstdint>

/// Identifies one of the client's whisper conversations; never reused. Whispers, their echoes and refusals carry the
/// id. Zero means none.
using ConversationId = std::uint64_t;
