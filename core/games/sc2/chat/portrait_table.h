#pragma once

#include "core/games/sc2/chat/member_entry.h"
#include "system/bytes.h"
#include "system/path.h"
#include "system/result.h"

#include <array>
#include <map>

namespace sc2::chat {

/// The bytes before the reward id of the chosen portrait in a profile.
constexpr std::array<std::uint8_t, 8> portrait_marker{0x06, 0x14, 0xF0, 'P', 'O', 'R', 'T', 0x01};

/// The reward id of the chosen portrait, if this block of a profile contains it.
std::optional<std::uint32_t> portrait_reward_id(ByteView profile_block);

/// Portraits by reward id.
using PortraitTable = std::map<std::uint32_t, PortraitRef>;

Result<PortraitTable> parse_portrait_table(std::string_view text);
Result<PortraitTable> load_portrait_table(Path const& resources);

} // namespace sc2::chat
