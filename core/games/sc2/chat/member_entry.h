#pragma once

#include "core/games/sc2/native/presence_kind.h"
#include "core/whisper_target.h"

#include <cstdint>
#include <optional>
#include <string>

namespace sc2::chat {

/// The position of a portrait in the portrait atlases.
struct PortraitRef {
    std::uint16_t atlas = 0;
    std::uint16_t cell = 0;

    /// The service packs a reference into one word: the atlas in the low half, the cell in the high half.
    static constexpr PortraitRef from_word(std::uint32_t word)
    {
        return {static_cast<std::uint16_t>(word), static_cast<std::uint16_t>(word >> 16)};
    }

    bool operator==(PortraitRef const&) const = default;
};

/// One member of a channel, as events and snapshots carry it.
struct MemberEntry {
    std::optional<std::string> display_name;
    /// The target of a whisper to this member: a friend, or else the character's full name.
    std::optional<WhisperTarget> person;
    std::optional<std::string> clan_tag;
    std::optional<std::uint32_t> presence_id;
    std::uint32_t member_handle = 0;
    std::optional<PortraitRef> presence_detail;
    PresenceKind presence = PresenceKind::Unknown;

    bool operator==(MemberEntry const&) const = default;
};

} // namespace sc2::chat
