/*
 * Walks a list of groups in a bit stream by fixed offsets from three landmarks in each group: its
 * start, the end of its name and the end of its tag. A schema decode of the same record comes
 * first and supplies the member counts and a provisional end for the walk. If the walk fails
 * within that end, it is repeated up to the reader's own limit, without the counts. Groups and
 * their bit positions go into two parallel vectors, which the tracing function later pairs by
 * index.
 */
#include "core/games/sc2/native/records/reading/club_scan.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/records/reading/from_value.h"
#include "core/games/sc2/native/records/reading/reading.h"

#include <algorithm>
#include <map>

namespace sc2::layout {
namespace {

/// A field at a fixed distance, in bits, from a known position.
struct Offset {
    std::uint64_t distance;
    std::uint64_t bits;

    // The end is exclusive. In a group that starts at bit 52, the id covers bits 84 to 115, so the
    // range is {84, 116}.
    BitRange from(std::uint64_t landmark) const { return {landmark + distance, landmark + distance + bits}; }
};

// Relative to the start of the record.
constexpr Offset count_field{12, 8};
constexpr std::uint64_t first_club_start = 52;
// Relative to the start of a group.
constexpr Offset id_field{32, 32};
constexpr Offset category_field{64, 8};
constexpr Offset name_length_field{72, 8};
// Relative to the end of a group's name.
constexpr Offset private_field{128, 1};
constexpr Offset kind_field{134, 8};
constexpr Offset tag_flag{206, 1};
// Relative to the end of a group's tag.
constexpr Offset file_flag{28, 1};

constexpr std::uint64_t file_handle_bits = 320;
constexpr std::uint64_t bits_to_next_club = 129;
constexpr std::uint64_t bits_before_ranks = 41;
// The 8-bit count can be as high as 255, but the scan stops after this many groups.
constexpr std::uint64_t max_clubs = 201;
constexpr TextForm name_form{.length_bits = name_length_field.bits, .max_characters = 32};
constexpr TextForm tag_form{.length_bits = 5, .max_characters = 6};

constexpr std::uint64_t byte_aligned(std::uint64_t position)
{
    return position + bsn::bits_to_byte_boundary(position);
}

/// Reads one group after another.
class Scanner {
public:
    /// Fields beyond the reader's limit are an error.
    explicit Scanner(bsn::BitReader reader) : reader_(reader) {}

    /// Returns the position after the last group.
    CoreResult<std::uint64_t> scan_into(ClubScan& scan)
    {
        auto start = first_club_start;
        for (auto left = std::min(TRY(read(count_field.from(0))), max_clubs); left > 0; --left)
            start = TRY(scan_club(start, scan));
        return start;
    }

private:
    // Takes absolute positions, so fields can be read in any order. The reader is left just past
    // the range, which the code that looks for the end of a tag or file handle relies on.
    CoreResult<std::uint64_t> read(BitRange bits)
    {
        TRY(reader_.seek(bits.start));
        return reader_.read_bits(bits.end - bits.start);
    }

    // The group is appended before its fields are read, but its positions only at the end. After
    // an error the two vectors can differ in length, so the whole scan must be discarded.
    CoreResult<std::uint64_t> scan_club(std::uint64_t start, ClubScan& scan)
    {
        auto& club = scan.clubs.emplace_back();
        auto& name = club.name.emplace();
        TRY(reader_.seek(name_length_field.from(start).start));
        TRY(Reading(reader_).text(name, name_form));

        // Later fields shift with the length of the name, so this position is their landmark. It
        // must be taken before the reads below move the reader.
        auto const name_end = reader_.position();
        ClubFieldPositions at{
            .club_id = id_field.from(start),
            .name = {byte_aligned(name_length_field.from(start).end), name_end},
            .kind = kind_field.from(name_end),
            .category = category_field.from(start),
            .is_private = private_field.from(name_end),
        };
        club.club_id = TRY(read(at.club_id));
        club.kind = TRY(read(at.kind));
        club.category = TRY(read(at.category));
        club.is_private = TRY(read(at.is_private));

        auto const tag_end = TRY(end_of_tag(name_end));
        at.club = {start, TRY(end_of_file_handle(tag_end)) + bits_to_next_club};
        scan.positions.push_back(at);
        return at.club.end;
    }

    // With a name that ends at bit 200, the flag is bit 406. If it is clear, the tag ends at 407.
    // If it is set, the length takes bits 407 to 411 and the text starts at 416, so a tag of 3
    // bytes ends at 440.
    CoreResult<std::uint64_t> end_of_tag(std::uint64_t name_end)
    {
        if (!TRY(read(tag_flag.from(name_end))))
            return reader_.position();
        auto const length = TRY(reader_.read_bits(tag_form.length_bits));
        TRY(tag_form.check_length(length));
        return byte_aligned(reader_.position()) + 8 * length;
    }

    // With a tag that ends at bit 440, the flag is bit 468. If it is clear, the result is 469. If
    // it is set, the handle starts at 472 and ends at 792, and the next group starts 129 bits
    // later, at 921.
    CoreResult<std::uint64_t> end_of_file_handle(std::uint64_t tag_end)
    {
        if (TRY(read(file_flag.from(tag_end))))
            TRY(reader_.seek(byte_aligned(reader_.position()) + file_handle_bits));
        return reader_.position();
    }

    bsn::BitReader reader_;
};

struct ClubCount {
    std::optional<std::uint32_t> members;
    std::optional<std::uint32_t> online;
};

using ClubCounts = std::map<std::uint32_t, ClubCount>;

/// If a group occurs more than once, its first count is used.
void note_counts(BsnStruct const* summary, BsnStruct const* status, ClubCounts& counts)
{
    auto const id = as_u32(find_member<Int128>(summary, "m_id"));
    if (!id)
        return;
    auto& count = counts[*id];
    // The two counts are filled independently, so a later occurrence can still supply one that the
    // first lacked.
    if (!count.members)
        count.members = as_u32(find_member<Int128>(summary, "m_memberCount"));
    if (!count.online)
        count.online = as_u32(find_member<Int128>(status, "m_online"));
}

// An online count has no id beside it. Only the struct that holds both the status and the summary
// can connect the two.
void collect_club_counts(BsnValue const& value, ClubCounts& counts)
{
    auto const* structure = value.get_if<BsnStruct>();
    if (auto const* status = find_member<BsnStruct>(structure, "m_status"))
        note_counts(find_member<BsnStruct>(structure, "m_summary"), status, counts);
    note_counts(structure, nullptr, counts);

    if (auto const* array = value.get_if<BsnArray>()) {
        for (auto const& element : *array)
            collect_club_counts(element, counts);
    }
    for_each_part(value, [&](BsnValue const& part) { collect_club_counts(part, counts); });
}

/// Adds the member counts if the schema can decode the record. Returns the record's end by the schema, or the limit.
std::uint64_t read_counts(NativeProtocol const& protocol, TypeId type, bsn::BitReader reader, ClubCounts& counts)
{
    // The reader is a copy, so decoding leaves the caller's position alone.
    auto const value = bsn::decode_value(protocol, reader, type, bsn::Reflection::Refused);
    if (!value)
        return reader.bit_limit();
    collect_club_counts(*value, counts);
    return reader.position();
}

} // namespace

CoreResult<ClubScan> read_club_list(NativeProtocol const& protocol, TypeId type, bsn::BitReader& reader,
                                    ClubListEnd list_end)
{
    auto const buffered = reader.bytes().size();
    auto const runs_past = [&] {
        return fail(CoreError::IncompleteFrame, "club record runs past the {} bytes buffered", buffered);
    };

    ClubCounts counts;
    auto const limit = read_counts(protocol, type, reader, counts);
    ClubScan scan;
    auto stop = Scanner(TRY(bsn::BitReader::create(reader.bytes(), limit, 0))).scan_into(scan);
    // A second attempt makes sense only if the first was held to a shorter limit. Otherwise it
    // would fail in the same way.
    if (!stop && limit < reader.bit_limit()) {
        // The schema's assumed layout ended too early, so its member counts can't be trusted either.
        counts = {};
        scan = {};
        stop = Scanner(reader).scan_into(scan);
    }
    if (!stop)
        return stop.error().is(CoreError::IncompleteFrame) ? runs_past() : fail(stop.error());

    for (auto& club : scan.clubs) {
        // Indexing adds an empty entry for a group without counts, so both of its counts stay
        // empty.
        club.member_count = counts[club.club_id].members;
        club.online = counts[club.club_id].online;
    }

    auto const has_ranks = list_end == ClubListEnd::Ranks;
    // Without ranks, the length covers at least one bit past the last group: ends at bit 920 and
    // 921 both give 116 bytes. With ranks, there is one more byte for each group.
    auto const length = has_ranks ? bsn::bytes_for_bits(*stop + bits_before_ranks) + scan.clubs.size() : *stop / 8 + 1;
    if (length > buffered)
        return has_ranks ? runs_past()
                         : fail(CoreError::IncompleteFrame, "club info needs {} bytes, {} buffered", length, buffered);
    // The caller's reader moves only here, so the errors above leave it where it was.
    TRY(reader.seek(8 * length));
    return scan;
}

void trace_club_list(ClubScan const& scan, BitRange body, TraceSink& sink)
{
    auto const count = scan.clubs.size();
    sink.keep_order();
    sink.describe(body, "array", count == 1 ? "1 item" : fmt::format("{} items", count));
    for (std::size_t index = 0; index < count; ++index) {
        auto const& club = scan.clubs[index];
        auto const& at = scan.positions[index];
        sink.enter({index, 1}, at.club.start);
        sink.describe(at.club, "object", "5 fields");
        sink.note("club_id", at.club_id, uint32.label, club.club_id);
        // The name can be dereferenced because the scan gives each group one, even if it is empty.
        sink.note("name", at.name, name_form.label, *club.name);
        sink.note("kind", at.kind, uint8.label, club.kind);
        sink.note("category", at.category, uint8.label, club.category);
        sink.note("private", at.is_private, boolean.label, club.is_private);
        sink.leave();
    }
}

} // namespace sc2::layout
