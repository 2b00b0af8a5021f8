/*
 * Derives a person's toon name, toon handle and profile address from the id and the name, and
 * turns plain numbers into portraits.
 */
#include "realm/sc2/person.h"

#include "core/games/sc2/bsn/value.h"
#include "system/unicode.h"

namespace realm {
namespace {

constexpr std::uint8_t region = 1;
constexpr auto program = sc2::bsn::fourcc("S2");
constexpr std::uint32_t game_realm = 1;
constexpr auto profile_label = sc2::bsn::fourcc("prof");

/// A toon's name may have 25 characters, and its discriminator ("#123") takes four of them.
constexpr std::size_t longest_name = 21;

} // namespace

sc2::chat::PortraitRef portrait_by_number(std::size_t number)
{
    // The two sizes have no common factor, so 17 * 36 = 612 consecutive numbers give different
    // pairs. Number 40 gives atlas 6 and cell 4.
    constexpr std::size_t atlases = 17;
    constexpr std::size_t cells = 36;
    return {static_cast<std::uint16_t>(number % atlases), static_cast<std::uint16_t>(number % cells)};
}

sc2::ToonFullName Person::toon_name() const
{
    // Padded to three digits, and the same for ids that are 1000 apart: 101 and 1101 both give
    // "#101".
    auto const discriminator = fmt::format("#{:03}", id % 1000);
    return {region, program, game_realm, std::string(unicode::first_characters(name, longest_name)) + discriminator};
}

sc2::ToonHandle Person::toon() const
{
    return {region, program, game_realm, id};
}

sc2::ProfileAddress Person::profile() const
{
    return {profile_label, id};
}

} // namespace realm
