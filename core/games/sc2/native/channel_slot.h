/*
 * Limits a chat channel index to 0..6, because the three bits of a slot could also carry 7.
 */
#pragma once
#include "core/error.h"

#include <cstdint>

namespace sc2::native {

constexpr std::uint64_t channel_slot_bits = 3;
constexpr std::uint8_t last_channel_slot = 6;

inline CoreResult<> check_channel_slot(std::uint8_t slot)
{
    if (slot > last_channel_slot)
        return fail(CoreError::Native, "chat channel index must be between 0 and {}", last_channel_slot);
    return {};
}

} // namespace sc2::native
