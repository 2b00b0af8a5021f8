#pragma once
#include <compare>
#include <cstdint>
#include <string>

namespace sc2 {

/// The identity of a game character. Ordered by region, program, realm and id.
struct ToonHandle {
    std::uint8_t region = 0;
    /// A four-character code, its first character in the most significant byte.
    std::uint32_t program_id = 0;
    std::uint32_t realm = 0;
    std::uint64_t id = 0;

    auto operator<=>(ToonHandle const&) const = default;
};

/// The name of a character together with the realm in which it is unique.
struct ToonFullName {
    std::uint8_t region = 0;
    std::uint32_t program_id = 0;
    std::uint32_t realm = 0;
    std::string name;

    auto operator<=>(ToonFullName const&) const = default;
};

/// The address of a character's profile.
struct ProfileAddress {
    std::uint32_t label = 0;
    std::uint64_t id = 0;

    auto operator<=>(ProfileAddress const&) const = default;
};

} // namespace sc2
