/*
 * Finds the advertised lobby at the end of a presence field whose padding length isn't known. The
 * cursor tries each padding from 0 to 7 bits and keeps the readings that have a zero flag, a
 * plausible epoch and zero padding. If several readings remain, `resolve_game_info` chooses by how
 * many people advertise each server.
 */
#include "core/games/sc2/native/game_info.h"

#include "core/games/sc2/bsn/bits.h"

namespace sc2 {
namespace {

/// One flag bit, which is zero, and three 32-bit words.
constexpr std::uint64_t entry_bits = 1 + 3 * 32;
// The field consists of whole bytes, so filling up the last one takes at most 7 bits.
constexpr std::uint64_t most_padding_bits = 7;

/// The epoch is a signed number, sent as its distance from the lowest one. Only plausible times are accepted.
constexpr std::uint64_t epoch_zero = 0x8000'0000;
constexpr std::uint64_t earliest_epoch = 1'400'000'000;
constexpr std::uint64_t latest_epoch = 2'000'000'000;

std::optional<GameInfo> read_entry_before_padding(ByteView bytes, std::uint64_t padding)
{
    bsn::BitReader reader(bytes);
    // The length is tested first because the unsigned subtraction would wrap for a short field.
    // With 13 bytes, or 104 bits, a padding of 3 starts the entry at bit 4 and a padding of 7 at
    // bit 0. A field of 12 bytes is one bit too short even without padding.
    if (reader.remaining() < entry_bits + padding || !reader.seek(reader.remaining() - entry_bits - padding))
        return std::nullopt;

    // Dereferences without a check, which the length test above allows. The calls must stay in the
    // order of the bits.
    auto const read = [&](std::uint64_t width) { return *reader.read_bits(width); };
    auto const flag = read(1);
    auto const label = read(32);
    // A word below `epoch_zero` wraps to a huge number, which the upper limit then refuses. A word
    // of 3'647'483'648 gives 1'500'000'000.
    auto const epoch = read(32) - epoch_zero;
    auto const advert = read(32);
    if (flag != 0 || epoch < earliest_epoch || epoch > latest_epoch || read(padding) != 0)
        return std::nullopt;
    return GameInfo{static_cast<std::uint32_t>(label), static_cast<std::uint32_t>(epoch),
                    static_cast<std::uint32_t>(advert)};
}

} // namespace

std::optional<GameInfo> FlaggedWordCursor::next()
{
    while (next_padding_ <= most_padding_bits) {
        // The padding is advanced even when an entry is found, so the next call goes on after it.
        // Once it reaches 8, further calls return nothing.
        if (auto const entry = read_entry_before_padding(bytes_, next_padding_++))
            return entry;
    }
    return std::nullopt;
}

} // namespace sc2

namespace sc2::presence {

std::vector<GameInfo> game_info_candidates(ByteView field)
{
    std::vector<GameInfo> candidates;
    FlaggedWordCursor cursor(field);
    while (auto const candidate = cursor.next())
        candidates.push_back(*candidate);
    return candidates;
}

std::optional<GameInfo> resolve_game_info(ByteView field, GameInfoCounts const& counts)
{
    auto const candidates = game_info_candidates(field);
    // A single candidate is taken without looking at the counts.
    if (candidates.size() == 1)
        return candidates.front();

    std::optional<GameInfo> choice;
    // A server needs a count of at least 1. Because the comparison is `>=`, a tie goes to the
    // later candidate, the one with more padding. If no candidate's server is counted, there is no
    // choice.
    std::uint64_t count_to_beat = 1;
    for (auto const& candidate : candidates) {
        auto const counted = counts.find(candidate.server());
        if (counted != counts.end() && counted->second >= count_to_beat) {
            choice = candidate;
            count_to_beat = counted->second;
        }
    }
    return choice;
}

} // namespace sc2::presence
