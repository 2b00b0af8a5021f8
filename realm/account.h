#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace realm {

/// An account of the realm. Every valid name that is entered on the sign-in page has one.
struct Account {
    /// Derived from the name, so it stays the same after a restart. Fits 31 bits.
    std::uint32_t id = 0;
    /// "Mira"
    std::string name;
    /// "Mira#1234"
    std::string battle_tag;
    std::string mail;
    std::string game_account_name;
    std::uint8_t region = 1;

    bool operator==(Account const&) const = default;
};

std::string battle_tag_of(std::string_view name, std::uint32_t account_id);

Account account_named(std::string name);

} // namespace realm
