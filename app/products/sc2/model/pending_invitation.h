#pragma once

#include "system/clock.h"

#include <cstdint>
#include <optional>
#include <string>
#include <variant>

namespace app {

/// An invitation that the user has not answered, or has only just answered.
struct PendingInvitation {
    struct Group {
        std::uint32_t id;
    };
    struct Party {
        std::uint8_t slot;
        std::uint64_t number; ///< Identifies the party, because the service reuses slots.
    };

    /// How long an answered invitation is kept while its card slides out.
    static constexpr Duration leaving_time = 160ms;

    std::optional<std::string> inviter_name;
    std::optional<std::string> target_name; ///< A group's name may arrive after the invitation.
    std::variant<Group, Party> kind;
    std::uint64_t invitation_id = 0;
    std::optional<Instant> remove_at;

    bool answered() const { return remove_at.has_value(); }
    /// Returns null for a party invitation.
    Group const* group() const { return std::get_if<Group>(&kind); }
};

} // namespace app
