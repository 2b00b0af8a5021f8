#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace realm {

/// A person who has signed in at the realm. Whoever gives a name on the sign-in page has an account.
struct Account {
    /// Follows from the name, so it is the same after a restart. Fits 31 bits.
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

/// The account that belongs to a name.
Account account_named(std::string name);

} // namespace realm
