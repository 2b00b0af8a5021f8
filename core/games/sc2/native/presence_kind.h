/*
 * Lists the kinds of presence, each stored in one byte.
 */
#pragma once
#include <cstdint>

namespace sc2 {

enum class PresenceKind : std::uint8_t { Available, Away, Busy, InGame, Offline, Unknown };

} // namespace sc2
