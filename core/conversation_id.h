#pragma once
#include <cstdint>

/// The client's own number for a whisper conversation, which is never another's. What is said there bears it to the
/// service and back. Zero is none.
using ConversationId = std::uint64_t;
