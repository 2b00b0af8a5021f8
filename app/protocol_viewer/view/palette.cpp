/*
 * Picks the colour of a service label. Labels in the table have their own colour, matched exactly
 * and with regard to case; others are hashed onto a small set, where two labels may share one.
 */
#include "app/protocol_viewer/view/palette.h"

namespace app::protocol_viewer::palette {
namespace {

constexpr std::pair<std::string_view, std::uint32_t> known_services[] = {
    {"Chat", 0x5fd1d0},       {"Toon", 0xe88bc8},          {"Club", 0xf09667},          {"Cache", 0x77cdb4},
    {"Friends", 0x72d69b},    {"Profile", 0xb99af2},       {"Presence", 0xa5d86c},      {"S2Master", 0xe87b8e},
    {"Connection", 0x63b8f2}, {"S2Multiplayer", 0xf09667}, {"GameUtilities", 0xd8c66a}, {"Authentication", 0xf0b35a},
};

constexpr std::uint32_t other_services[] = {0x62b7e8, 0x68c7b0, 0x9ccf70, 0xe0bd67,
                                            0xe38b73, 0xd181b4, 0xa594e6, 0x7aa7e8};

} // namespace

toolkit::Color service_colour(std::string_view label)
{
    for (auto const& [service, colour] : known_services)
        if (service == label)
            return toolkit::rgb(colour);
    // For "ab" the hash is 97 * 31 + 98 = 3105, and 3105 % 8 = 1 picks the second colour. Overflow
    // wraps, which is harmless here. Reading bytes as unsigned gives the same result on every
    // platform.
    std::uint64_t hash = 0;
    for (unsigned char const byte : label)
        hash = hash * 31 + byte;
    return toolkit::rgb(other_services[hash % std::size(other_services)]);
}

} // namespace app::protocol_viewer::palette
