#pragma once
#include "core/games/sc2/toon.h"

#include <cstdint>
#include <string>
#include <variant>

/// The recipient of a whisper, in the most exact form that the sender knows. Used by all three games.
struct WhisperTarget {
    /// The presence id of a StarCraft II player.
    struct MemberId {
        std::uint32_t id;
        auto operator<=>(MemberId const&) const = default;
    };
    struct AccountId {
        std::uint32_t id = 0;
        auto operator<=>(AccountId const&) const = default;
    };
    struct Wc3Account {
        std::uint64_t id = 0;
        auto operator<=>(Wc3Account const&) const = default;
    };
    struct Toon {
        sc2::ToonHandle handle;
        auto operator<=>(Toon const&) const = default;
    };
    struct ToonName {
        sc2::ToonFullName name;
        auto operator<=>(ToonName const&) const = default;
    };
    /// A name as the user typed it.
    struct Name {
        std::string name;
        auto operator<=>(Name const&) const = default;
    };

    std::variant<MemberId, AccountId, Wc3Account, Toon, ToonName, Name> value;

    template <typename Form>
    Form const* get_if() const
    {
        return std::get_if<Form>(&value);
    }

    auto operator<=>(WhisperTarget const&) const = default;
};
