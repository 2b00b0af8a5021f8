/*
 * Writes the parts of a record that need more than a plain number: text, bytes and lists of clubs.
 * A club list opens a second `Wire` over the same bit writer, so its fields continue where the
 * outer record stopped. The calls on a wire follow the wire's layout, and moving one shifts every
 * bit after it.
 */
#include "realm/records/writing.h"

namespace realm {
namespace {

using namespace sc2::layout;
using WritingWire = Wire<Writing, NoTrace>;

constexpr TextForm club_name{.length_bits = 8, .max_characters = 32};
// At most 200 clubs, though an 8-bit count could hold 255.
constexpr ListForm club_count{8, 200, "club list has too many clubs"};

constexpr std::uint32_t private_flag = 1;

void club_summary(WritingWire& wire, sc2::ClubSummary& club)
{
    wire.unused("locale", fourcc);
    // `filled` gives an absent member a blank value in the record itself, which is why the clubs
    // are passed as mutable references.
    wire.field(filled(club.member_count), uint32);
    wire.field(club.club_id, uint32);
    wire.field(club.category, uint8);
    // `filled` also makes the dereference on the next line valid, because the walk goes on after a
    // failed requirement.
    wire.require(!filled(club.name).empty(), "club has no name");
    wire.field(*club.name, club_name);
    wire.unused("filler", reserved(6));
    wire.unused("record_label", uint32);
    wire.unused("record_id", uint64);
    wire.choose("flags", club.is_private ? private_flag : 0, uint32);
    wire.field(club.kind, uint8);
    wire.unused("program", fourcc);
    wire.unused_signed("created");
    wire.unused("has_tag", optional_flag);
    wire.unused("filler", reserved(25));
    // Announces one file, whose presence flag then stays blank.
    wire.choose("file_count", 1u, uint3);
    wire.unused("has_file", optional_flag);
}

void club_status(WritingWire& wire, sc2::ClubSummary& club)
{
    wire.field(filled(club.online), uint32);
    // These 65 bits have no member in the typed record.
    wire.skip({32, 32, 1});
}

} // namespace

CoreResult<void> Writing::text(std::string_view text, TextForm const& form)
{
    // Must come before the subtraction below, which would wrap around for a shorter text. The
    // length is sent relative to the minimum: 4 bytes with a minimum of 2 are sent as 2.
    if (text.size() < form.min_bytes)
        return fail(CoreError::Native, "generated native string is too short");
    TRY(form.check_length(text.size()));
    TRY(form.check_content(text));
    TRY(number(text.size() - form.min_bytes, form.length_bits));
    return bytes(as_bytes(text));
}

CoreResult<void> Writing::bytes(ByteView bytes)
{
    // The content starts at a byte boundary, although the length before it can end anywhere in a
    // byte.
    writer_.write_byte_aligned(bytes);
    return {};
}

CoreResult<void> Writing::club_list(sc2::NativeProtocol const& protocol, sc2::TypeId type,
                                    std::vector<sc2::ClubSummary>& clubs, ClubListEnd end, NoTrace no_trace)
{
    WritingWire wire(protocol, type, *this, no_trace);
    wire.unused("failed", boolean);
    wire.list("clubs", clubs, club_count, [&](sc2::ClubSummary& club) {
        club_summary(wire, club);
        club_status(wire, club);
    });
    wire.unused("token", uint32);
    wire.choose("is_last", true, boolean);
    if (end == ClubListEnd::Ranks) {
        wire.unused("time", uint32);
        // One blank byte for each club, with a count of its own: 3 clubs give a count of 3 and 3
        // bytes.
        wire.unused_list("ranks", clubs.size(), club_count, [&] { wire.unused(here, uint8); });
    }
    // The steps above don't report errors one by one, so the wire's failure is passed on here to
    // the outer record.
    if (!wire.ok())
        return fail(wire.take_failure());
    return {};
}

} // namespace realm
