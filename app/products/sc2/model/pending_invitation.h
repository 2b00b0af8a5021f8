#pragma once

#include "system/clock.h"

#include <cstdint>
#include <optional>
#include <string>
#include <variant>

namespace app {

/// An invitation that waits for its answer, or has just had it.
struct PendingInvitation {
    struct Group {
        std::uint32_t id;
    };
    struct Party {
        std::uint8_t slot;
        std::uint64_t number; ///< By which it is told from others in that slot.
    };

    /// How long an answered one stays, for its card to slide out.
    static constexpr Duration leaving_time = 160ms;

    std::optional<std::string> inviter_name;
    std::optional<std::string> target_name; ///< A group's name may follow later.
    std::variant<Group, Party> kind;
    std::uint64_t invitation_id = 0;
    std::optional<Instant> remove_at;

    bool answered() const { return remove_at.has_value(); }
    /// Null for an invitation to a party.
    Group const* group() const { return std::get_if<Group>(&kind); }
};

} // namespace app
