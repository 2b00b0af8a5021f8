/*
 * Finds the id of the chosen portrait in a block of profile bytes, and reads the text table that
 * maps such ids to an atlas and a cell. Bad input gives an empty optional for a profile and an
 * error for the table.
 */
#include "core/games/sc2/chat/portrait_table.h"

#include "system/files.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>
#include <utility>

namespace sc2::chat {
namespace {

/// In a profile, the high half of a number's first byte is this tag plus the count of the following bytes. The low half
/// holds the number's highest bits.
constexpr unsigned shortest_number_tag = 0xB;

std::optional<std::uint64_t> read_profile_number(ByteView bytes)
{
    if (bytes.empty())
        return std::nullopt;
    if (bytes[0] == 0)
        return 0;
    unsigned const tag = bytes[0] >> 4;
    // The tag is checked first, because the unsigned subtraction would wrap for a smaller one. For
    // C1 02 the tag is 0xC, so one byte follows and the result is 1 << 8 | 2 = 258. C1 alone is
    // too short.
    if (tag < shortest_number_tag || bytes.size() <= tag - shortest_number_tag)
        return std::nullopt;

    auto const rest = bytes.subspan(1, tag - shortest_number_tag);
    std::uint64_t const highest_bits = bytes[0] & 0x0F;
    return highest_bits << 8 * rest.size() | read_big_endian<std::uint64_t>(rest);
}

std::optional<PortraitTable::value_type> parse_row(std::vector<std::string_view> const& words)
{
    if (words.size() != 3)
        return std::nullopt;
    auto const reward = strings::parse_integer<std::uint32_t>(words[0]);
    auto const atlas = strings::parse_integer<std::uint16_t>(words[1]);
    auto const cell = strings::parse_integer<std::uint16_t>(words[2]);
    if (!reward || !atlas || !cell)
        return std::nullopt;
    return PortraitTable::value_type{*reward, {*atlas, *cell}};
}

} // namespace

std::optional<std::uint32_t> portrait_reward_id(ByteView profile_block)
{
    // Without the marker the search ends at the block's end, which leaves no bytes and so no
    // number. A number of 258 gives id 129.
    auto const marker = std::ranges::search(profile_block, portrait_marker);
    auto const number = read_profile_number({marker.end(), profile_block.end()});
    // The lowest bit isn't part of the id.
    if (!number || !std::in_range<std::uint32_t>(*number >> 1))
        return std::nullopt;
    return static_cast<std::uint32_t>(*number >> 1);
}

Result<PortraitTable> parse_portrait_table(std::string_view text)
{
    PortraitTable table;
    for (auto const line : strings::split(text, '\n')) {
        // Without a '#', find returns npos and substr keeps the whole line.
        auto const words = unicode::split_white_space(line.substr(0, line.find('#')));
        if (words.empty())
            continue;
        auto const row = parse_row(words);
        if (!row)
            return fail("not a reward id, an atlas and a cell: " + strings::quoted(line));
        // For a repeated reward id the first row stays, because insert doesn't overwrite.
        table.insert(*row);
    }
    return table;
}

Result<PortraitTable> load_portrait_table(Path const& resources)
{
    return parse_portrait_table(TRY(files::read_text(resources / "portrait-table.txt")));
}

} // namespace sc2::chat
