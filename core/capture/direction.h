/*
 * Tells traffic that was received from traffic that was sent.
 */
#pragma once
#include <cstdint>

namespace inspect {

enum class Direction : std::uint8_t { Incoming, Outgoing };

} // namespace inspect
