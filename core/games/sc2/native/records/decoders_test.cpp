/*
 * Checks the typed decoders against specimens, hand-written bit sequences and altered schemas.
 * Nearly all tests go through `decode_both_ways`, which runs the live and the traced decoder on
 * the same bits so that their results can be compared. The helpers between the tests write records
 * with chosen counts, and `verdict` reduces a run to an error text. Besides values and messages,
 * the tests check the position at which the reader ends.
 */
#include "core/games/sc2/native/records/decoders.h"

#include "core/games/sc2/native/records/debug_text.h"
#include "core/games/sc2/native/records/testing/specimens.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

#include <set>

namespace sc2::testing {
namespace {

using Bits = RecordBits;

// Cuts start after the routing header, because without a complete header there is no route to
// choose a decoder by.
constexpr std::uint64_t header_bits = 11;

/// The error text, or "" if the record was read to its last bit.
std::string verdict(Bits const& bits)
{
    auto const both = decode_both_ways(bits.written(), bits.size());
    EXPECT_TRUE(both.agree());
    // Native errors give only their detail, which the tables below compare in full. Other kinds
    // give their debug text, which includes the kind, such as `BsnWire(`.
    if (!both.live)
        return both.live.error().is(CoreError::Native) ? both.live.error().detail() : both.live.error().debug_text();
    return both.live_end == bits.size() ? "" : "bits are left over";
}

TEST(TypedDecoders, ReadEachSpecimenExactlyToItsLastBit)
{
    for (auto const& specimen : specimens()) {
        SCOPED_TRACE(specimen.name);
        auto stream = specimen.bits.written();
        // The ones after the record reveal a decoder that reads too far: it would pick up set bits
        // instead of harmless zeros, and end beyond the specimen's size.
        append(stream, Bytes(64, 0xFF));
        auto const both = decode_both_ways(stream);
        // Comparing text first makes a mismatch readable. The equality check below is still
        // needed, as the text leaves out content handles and the content of message frames.
        EXPECT_EQ(both.live ? debug_fmt(*both.live) : error_text(both.live), debug_fmt(specimen.record));
        EXPECT_TRUE(both.live == specimen.record);
        EXPECT_EQ(both.live_end, specimen.bits.size());
        EXPECT_TRUE(both.agree());
    }
}

TEST(TypedDecoders, ExistForEveryRouteWithASpecimenAndNoOther)
{
    std::set<Route> shown;
    for (auto const& specimen : specimens()) {
        bsn::BitReader reader(specimen.bits.written());
        // The route comes from the specimen's own header, so a new specimen is included without a
        // separate list.
        shown.insert(*must(native::read_routing_header(reader)).route());
    }
    // Tries all 16 × 64 = 1024 combinations, so a typed route that lacks a specimen fails here as
    // well.
    for (std::uint8_t service = 0; service < 16; ++service) {
        for (std::uint8_t command = 0; command < 64; ++command)
            EXPECT_EQ(typed_decoder({service, command}) != nullptr, shown.contains({service, command}))
                << +service << '/' << +command;
    }
}

TEST(TypedDecoders, ReportAnIncompleteFrameForARecordCutAtAnyBit)
{
    for (auto const& specimen : specimens()) {
        for (auto cut = header_bits; cut < specimen.bits.size(); ++cut) {
            // A separate buffer, so that the sanitizer detects any read beyond the cut.
            auto const received = to_bytes(ByteView(specimen.bits.written()).first(bsn::bytes_for_bits(cut)));
            // The last byte may hold real bits beyond the cut, so the exact bit count is passed
            // along with the bytes.
            auto const both = decode_both_ways(received, cut);
            ASSERT_TRUE(both.agree() && !both.live && both.live.error().is(CoreError::IncompleteFrame))
                << specimen.name << " cut at bit " << cut << ": " << error_text(both.live);
        }
    }
}

// Returns a writer for list entries that consist of `width` zero bits, for use with `times`.
auto blank(unsigned width)
{
    return [width](Bits& to) { to.zeros(width); };
}

// Writes a season record with the given list lengths and zeros elsewhere. The 7-bit count can
// express 101 and the 9-bit counts 449, so one more than each limit still reaches the decoder as
// written.
Bits season(std::size_t matchmakers, std::size_t leagues, std::size_t configurations)
{
    Bits bits(10, 27);
    bits.zeros(2).bits(7, matchmakers).times(matchmakers, blank(425)).bits(9, leagues).times(leagues, blank(189));
    return bits.zeros(216).bits(9, configurations).times(configurations, blank(150));
}

// Each mapping gets the same number of sources, so one mapping is enough to test the inner limit.
// The counts take 3, 5 and 8 bits, which leaves room for 5, 17 and 129.
Bits welcome(std::size_t mappings, std::size_t sources, std::size_t unlockables)
{
    Bits bits(15, 10);
    bits.zeros(132).text(8, "").zeros(128);
    bits.bits(3, mappings).times(mappings, [&](Bits& to) { to.zeros(73).bits(5, sources).times(sources, blank(32)); });
    bits.bits(8, unlockables).times(unlockables, [](Bits& to) { to.zeros(4).bytes(Bytes(40)); });
    return bits.zeros(19).text(13, "").text(13, "").zeros(32);
}

// Writes a join with a channel configuration whose two lists have 3-bit counts, so 5 entries can
// be written although 4 is the limit.
Bits configured_join(std::size_t programs, std::size_t realms)
{
    Bits bits(5, 27);
    bits.zeros(105).bits(1, 1).zeros(24).bits(3, programs).times(programs, blank(32)).zeros(32);
    return bits.bits(3, realms).times(realms, blank(32)).zeros(34);
}

// Writes a chat line with a zero channel and member before the body and three zero bits after it.
Bits line(std::string_view body)
{
    return Bits(5, 11).zeros(32).text(10, body).zeros(3);
}

// Writes a whisper with an empty body, so that only the name can cause a refusal.
Bits whisper_from(std::string_view name)
{
    return Bits(5, 19).zeros(72).toon_name(name).text(10, "");
}

TEST(TypedDecoders, AcceptEachMaximumAndRefuseOneMore)
{
    using N = std::size_t;
    // `write` builds a record for a given number. `bound` is the largest accepted number, and one
    // more must produce exactly `refusal`.
    struct Case {
        N bound;
        char const* refusal;
        Bits (*write)(N);
    };
    // Being static, it can be used in the lambdas below without a capture; a lambda with a capture
    // would not convert to the function pointer in `Case`.
    static auto const full_name = [](Bits& to) { to.zeros(72).toon_name("ab"); };
    // The number is usually a list length, but for the field type and the two channel indexes it
    // is the value itself: 6 is accepted and 7, which still fits into three bits, is refused. The
    // last case repeats a character of four UTF-8 bytes, so 25 of them already take 100 bytes.
    Case const cases[] = {
        {50, "native ToonList contains too many displays",
         [](N n) { return Bits(15, 0).bits(6, n).times(n, [](Bits& to) { to.toon_name("ab").zeros(195); }); }},
        {64, "friends snapshot has too many updates",
         [](N n) { return Bits(3, 30).zeros(1).bits(7, n).times(n, [](Bits& to) { to.bits(2, 1).zeros(33); }); }},
        {100, "friend toon notification has too many entries",
         [](N n) { return Bits(3, 6).bits(7, n).times(n, [](Bits& to) { to.then(full_name).zeros(128); }).zeros(1); }},
        {64, "account block snapshot is too large",
         [](N n) { return Bits(3, 31).zeros(1).bits(7, n).times(n, blank(95)); }},
        {64, "toon block snapshot is too large",
         [](N n) { return Bits(3, 33).bits(7, n).times(n, [](Bits& to) { to.then(full_name).zeros(1); }).zeros(1); }},
        {49, "cache response contains too many items",
         [](N n) {
             return Bits(11, 9).bits(6, n).times(n, [](Bits& to) { to.zeros(23).bytes(Bytes(44)); }).zeros(64);
         }},
        {100, "presence announcement contains too many field definitions",
         [](N n) { return Bits(4, 1).bits(7, n).times(n, blank(61)); }},
        {25, "presence announcement contains an unknown field type",
         [](N n) { return Bits(4, 1).bits(7, 1).zeros(21).bits(8, n).zeros(32); }},
        {1024, "presence update field data is too large",
         [](N n) { return Bits(4, 0).zeros(84).bits(11, n).bytes(Bytes(n)).zeros(32); }},
        {100, "current season has too many matchmakers", [](N n) { return season(n, 0, 0); }},
        {448, "current season has too many leagues", [](N n) { return season(0, n, 0); }},
        {448, "current season has too many league configurations", [](N n) { return season(0, 0, n); }},
        {4, "Welcome has too many realm mappings", [](N n) { return welcome(n, 0, 0); }},
        {16, "Welcome realm mapping is too large", [](N n) { return welcome(1, n, 0); }},
        {128, "Welcome has too many unlockable files", [](N n) { return welcome(0, 0, n); }},
        {4, "channel config has too many programs", [](N n) { return configured_join(n, 0); }},
        {4, "channel config has too many realms", [](N n) { return configured_join(0, n); }},
        {6, "chat join channel index is invalid", [](N n) { return Bits(5, 27).zeros(33).bits(3, n).zeros(72); }},
        {6, "chat membership channel index is invalid", [](N n) { return Bits(5, 1).zeros(1).bits(3, n).zeros(56); }},
        {25, "generated native string is too long", [](N n) { return whisper_from(repeated("🚀", n)); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.refusal);
        // The accepted record must also be read to its last bit, which shows that the entries were
        // written with the right widths.
        EXPECT_EQ(verdict(c.write(c.bound)), "");
        EXPECT_EQ(verdict(c.write(c.bound + 1)), c.refusal);
    }
}

TEST(TypedDecoders, RefuseInvalidRecordsWithoutWaitingForMoreBytes)
{
    // Writes a conference description of which only the two-bit choice of the name varies.
    auto const conference = [](unsigned name_kind) {
        return [=](Bits& to) { to.zeros(171).bits(2, name_kind).zeros(72); };
    };
    // Several bodies stop right at the bad value. The first announces a text of 5000 and has none,
    // so a decoder that checked the length too late would report an incomplete frame instead. In
    // the last case two valid descriptions precede the bad one; the message counts from zero and
    // therefore names number 2.
    std::pair<Bits, char const*> const cases[] = {
        {Bits(13, 57).bits(13, 5000), "generated native string is too long"},
        {Bits(15, 0).bits(6, 51), "native ToonList contains too many displays"},
        {Bits(13, 55).zeros(1).bits(8, 1).then([](Bits& to) { write_club(to, 101, repeated("a", 129)); }),
         "generated native string is too long"},
        {Bits(13, 55).zeros(1).bits(8, 1).then([](Bits& to) { write_club(to, 101, "Hive", repeated("T", 25)); }),
         "generated native string is too long"},
        {Bits(5, 1).zeros(10).bits(2, 3), "chat membership change has an unknown choice"},
        {Bits(3, 30).zeros(1).bits(7, 1).bits(2, 3), "friends snapshot has an unknown update choice"},
        {Bits(3, 30).zeros(1).bits(7, 1).bits(2, 0).bits(2, 3), "friends update contains an unknown container choice"},
        {Bits(5, 24).zeros(1).bits(6, 3).times(2, conference(2)).then(conference(0)),
         "conference description 2 uses locator arm 0, not a public channel"},
    };
    for (auto const& [bits, refusal] : cases)
        EXPECT_EQ(verdict(bits), refusal);

    // The value 7 fits into the three bits but is outside the field's range. The wire reader
    // refuses it, not a typed check, so the text starts with another error kind.
    EXPECT_TRUE(
        verdict(Bits(5, 11).zeros(32).text(10, "").bits(3, 7)).starts_with("BsnWire(\"decoded value 7 exceeds"));
}

TEST(TypedDecoders, AcceptAnyTextInAChatLine)
{
    // Invalid UTF-8 is replaced, not refused. In the second case only the lone lead byte becomes
    // U+FFFD, and the space after it survives. In the third, 256 characters take 512 bytes.
    std::pair<std::string, std::string> const cases[] = {
        {"\x80", "\uFFFD"},
        {"sound at first, \xC3 but not all the way", "sound at first, \uFFFD but not all the way"},
        {repeated("é", 256), repeated("é", 256)},
    };
    for (auto const& [sent, read] : cases) {
        EXPECT_EQ(verdict(line(sent)), "");
        EXPECT_EQ(std::get<ChatMessage>(must(decode_both_ways(line(sent).written()).live)).body, read);
    }
}

TEST(TypedDecoders, ReadTheNextClubAfterEmptyInvalidAndLongClubNames)
{
    // The first club's name varies in length and validity. If the decoder misjudged where it ends,
    // the second club would not come out as "Den".
    std::pair<std::string, std::string> const cases[] = {
        {"", ""},
        {"a\tb", "a\tb"},
        {"a\u0085", "a\u0085"},
        {"\xff", "\uFFFD"},
        {repeated("\n", 32), repeated("\n", 32)},
        {repeated("a", 33), repeated("a", 33)},
    };
    for (auto const& [sent, read] : cases) {
        SCOPED_TRACE(read);
        Bits bits(13, 55);
        write_club(bits.zeros(1).bits(8, 2), 101, sent);
        write_club(bits, 102, "Den");
        auto const both = decode_both_ways(bits.zeros(32).bits(1, 1).bytes({}).written());
        auto const clubs = std::get<ClubInfo>(must(both.live)).clubs;
        ASSERT_EQ(clubs.size(), 2);
        // The name is optional, so this also requires an empty name to be present and not missing.
        EXPECT_EQ(clubs[0].name, read);
        EXPECT_EQ(clubs[1].name, "Den");
        EXPECT_EQ(both.live_end, bits.size());
        EXPECT_TRUE(both.agree());
    }
}

TEST(TypedDecoders, ReadClubListsWithAnyBitsBetweenTheKnownFields)
{
    SeededRandom random;
    for (int round = 0; round < 300; ++round) {
        Bits bits(13, 46);
        // A power of two from 2 to 128, chosen per round: about one noise bit in `rarity` is set.
        // Rounds thus range from dense noise to almost only zeros.
        auto const rarity = 2u << random.below(7);
        auto const noise = [&](unsigned width) -> Bits& {
            return bits.times(width, [&](Bits& to) { to.bits(1, random.below(rarity) == 0); });
        };
        auto const count = 1 + random.below(4);
        noise(1).bits(8, count);
        noise(32);
        // Only the count, the id, the kind, the name and the two flags are controlled; the bits
        // between them are noise that the decoder must step over without misreading.
        for (std::size_t club = 0; club < count; ++club) {
            noise(32).bits(32, 100 + club).bits(8, 7).text(8, repeated("n", 1 + random.below(32)));
            noise(206).bits(1, 0);
            bool const has_file = random.below(2);
            noise(28).bits(1, has_file);
            // The flag decides whether 40 bytes follow, so it cannot be noise: a random one would
            // shift everything after it.
            if (has_file)
                bits.bytes(Bytes(40));
            noise(129);
        }
        noise(41).bytes(Bytes(count));

        auto const both = decode_both_ways(bits.written());
        // On failure the bytes are printed, so that the record can be decoded again on its own.
        ASSERT_TRUE(both.live) << to_hex(bits.written());
        EXPECT_EQ(std::get<ClubSummaries>(*both.live).clubs.size(), count);
        // The count alone would not reveal a wrong step in the tail after the last club; the end
        // position does.
        EXPECT_EQ(both.live_end, bits.size());
    }
}

TEST(TypedDecoders, FollowAChangedSchema)
{
    struct Case {
        char const* was;
        char const* becomes;
        Bits bits;
        char const* outcome;
    };
    // Each case replaces a piece of the schema and writes a body that matches the new layout. In
    // the first, the handle becomes 64 bits wide and holds 2^32, one more than fits into 32 bits.
    // In the fourth, a renamed field is no longer found by its name. In the last, an added port is
    // simply skipped, which is why the body has 16 more bits.
    Case const cases[] = {
        {"- -3 m_memberHandle: Battlenet::Chat::MemberHandle\n- -2 m_body",
         "- -3 m_memberHandle: Battlenet::u64\n- -2 m_body", Bits(5, 11).bits(64, 1ull << 32),
         "chat member handle is outside u32"},
        {"- -3 m_memberHandle: Battlenet::Chat::MemberHandle\n- -2 m_body", "- -3 m_memberHandle: (Bool)\n- -2 m_body",
         Bits(5, 11).zeros(1), "chat member handle is not an integer"},
        {"Battlenet::Region = Battlenet::u8", "Battlenet::Region = Battlenet::u16",
         Bits(15, 6).zeros(128).bits(16, 256).zeros(96), "selected toon region is outside u8"},
        {"- -1 m_handle: (Optional)", "- -1 m_other: (Optional)", specimen_named("name unknown").bits,
         "toon-name response omits its handle field"},
        {"- -2 m_externalIp4Addr:", "- -3 m_port: Battlenet::u16\n- -2 m_externalIp4Addr:",
         Bits(1, 14).bytes(Bytes(6)).zeros(7 + 16), ""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.becomes);
        // The changed schema gives a protocol of its own, so the built-in one stays as it is for
        // other tests.
        auto const protocol = must(NativeProtocol::load(strings::replace_all(builtin_schema_text(), c.was, c.becomes)));
        auto reader = must(bsn::BitReader::create(c.bits.written(), c.bits.size(), 0));
        // Reading the header moves the reader to the start of the body, where `fill` must begin.
        auto const route = *must(native::read_routing_header(reader)).route();
        auto const type = must(protocol.record_type_for_route(route));
        NativeRecord record;
        auto const filled = typed_decoder(route)->fill(record, protocol, type, reader);
        EXPECT_EQ(filled ? "" : filled.error().detail(), c.outcome);
        // The reader must reach the end even when the record is refused. In the region case 96
        // more bits follow the bad value, and they are consumed too.
        EXPECT_EQ(reader.remaining(), 0u);
    }
}

} // namespace
} // namespace sc2::testing
