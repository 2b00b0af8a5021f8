/*
 * Turns the raw bytes of a person's presence fields into a PresenceView. Each small decoder checks
 * the length of its own field and returns nothing if the bytes don't fit, so one bad field leaves
 * the others intact. The status combines the online state, the in-game flag and the most recently
 * written status flag. Nothing is stored here: the results depend only on the arguments.
 */
#include "core/games/sc2/native/presence_view.h"

#include "core/safe_text.h"
#include "system/unicode.h"

#include <utility>

namespace sc2::presence {
namespace {

/// The flag that was written last decides a person's status. In a tie, the later row of this table wins.
constexpr std::pair<std::uint32_t, PresenceKind> status_flags[] = {
    {presence_field::busy, PresenceKind::Busy},
    {presence_field::away, PresenceKind::Away},
    {presence_field::second_busy, PresenceKind::Busy},
    {presence_field::second_away, PresenceKind::Away},
};

/// Empty if the field is absent.
ByteView bytes_of(FieldValues const& fields, std::uint32_t handle)
{
    auto const found = fields.find(handle);
    // The view points into the map's value, so it must not outlive the fields.
    return found == fields.end() ? ByteView() : found->second.bytes;
}

// Only the single byte 01 counts. An absent field arrives as an empty view, so the size is tested
// before the first byte is read.
bool is_raised(ByteView flag)
{
    return flag.size() == 1 && flag.front() == 1;
}

// The caller must have checked that the number lies within the bytes.
template <typename Number>
Number number_at(ByteView bytes, std::size_t offset)
{
    return read_big_endian<Number>(bytes.subspan(offset, sizeof(Number)));
}

std::optional<PresenceKind> flagged_status(FieldValues const& fields)
{
    std::optional<PresenceKind> status;
    std::uint64_t latest = 0;
    for (auto const& [handle, kind] : status_flags) {
        auto const flag = fields.find(handle);
        // An equal number passes this test, which is how the later row wins a tie.
        if (flag == fields.end() || flag->second.written_at < latest)
            continue;
        latest = flag->second.written_at;
        // A lowered flag discards the status found so far. With busy raised in update 5 and away
        // lowered in update 6, the result is empty.
        status = is_raised(flag->second.bytes) ? std::optional(kind) : std::nullopt;
    }
    return status;
}

// Zero counts as no id, and bytes after the fourth are ignored.
std::optional<std::uint32_t> account_id_in(ByteView bytes)
{
    auto const id = bytes.size() < 4 ? 0 : number_at<std::uint32_t>(bytes, 0);
    return id == 0 ? std::nullopt : std::optional(id);
}

std::optional<std::uint32_t> account_id(FieldValues const& fields, FieldSpecs const& specs)
{
    for (auto const handle : {presence_field::account_id, presence_field::second_account_id}) {
        if (auto const id = account_id_in(bytes_of(fields, handle)))
            return id;
    }
    // Reached only if both fixed handles yield nothing. The map is ordered, so the lowest matching
    // handle with a nonzero id wins.
    for (auto const& [handle, value] : fields) {
        auto const spec = specs.find(handle);
        if (spec == specs.end() || spec->second.identifier != presence_field::account_id_type)
            continue;
        if (auto const id = account_id_in(value.bytes))
            return id;
    }
    return std::nullopt;
}

std::optional<ProfileAddress> profile_in(ByteView bytes)
{
    // 4 + 8 bytes; longer values are accepted.
    if (bytes.size() < 12)
        return std::nullopt;
    return ProfileAddress{number_at<std::uint32_t>(bytes, 0), number_at<std::uint64_t>(bytes, 4)};
}

std::optional<ToonHandle> toon_in(ByteView bytes)
{
    // 1 + 4 + 4 + 8 bytes.
    if (bytes.size() < 17)
        return std::nullopt;
    return ToonHandle{bytes[0], number_at<std::uint32_t>(bytes, 1), number_at<std::uint32_t>(bytes, 5),
                      number_at<std::uint64_t>(bytes, 9)};
}

std::optional<std::uint32_t> halves_in(ByteView bytes)
{
    if (bytes.size() < 4)
        return std::nullopt;
    // Bytes 12 34 56 78 give 0x56781234. The second half is widened before the shift, which would
    // otherwise be done in a signed int.
    return std::uint32_t{number_at<std::uint16_t>(bytes, 2)} << 16 | number_at<std::uint16_t>(bytes, 0);
}

/// Two bytes hold the length in nine bits, and the text follows.
std::optional<std::string> text_in(ByteView bytes)
{
    // The first byte holds the upper eight bits and the second the lowest, so 01 01 means 3 and
    // the maximum is 511.
    if (bytes.size() < 2 || bytes[1] > 1)
        return std::nullopt;
    auto const text = as_text(bytes.subspan(2));
    // The length must match exactly and is that of the untrimmed text.
    if (text.size() != 2u * bytes[0] + bytes[1] || !unicode::is_valid(text) || unicode::trim(text).empty())
        return std::nullopt;
    return safe_optional_text(std::string(unicode::trim(text)));
}

} // namespace

PresenceKind presence_kind(FieldValues const& fields, std::optional<bool> online)
{
    // An unknown online state isn't equal to false and goes on to the flags.
    if (online == false)
        return PresenceKind::Offline;
    if (is_raised(bytes_of(fields, presence_field::in_game)))
        return PresenceKind::InGame;
    // Known to be online at this point if the optional has a value, since false has already
    // returned.
    return flagged_status(fields).value_or(online ? PresenceKind::Available : PresenceKind::Unknown);
}

PresenceView view_of_fields(FieldValues const& fields, FieldSpecs const& specs, std::optional<bool> online)
{
    return {
        .id_pair = profile_in(bytes_of(fields, presence_field::profile)),
        .toon = toon_in(bytes_of(fields, presence_field::toon)),
        .text_value = text_in(bytes_of(fields, presence_field::clan_tag)),
        .primary_id = account_id(fields, specs),
        .halves_word = halves_in(bytes_of(fields, presence_field::portrait)),
        .view_kind = presence_kind(fields, online),
    };
}

} // namespace sc2::presence
