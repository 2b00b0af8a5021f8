/*
 * Holds a table of sample records, each with a name, its bits and the record that decoding them
 * should give. The `add_` functions each append one group, and `specimens()` gathers the groups on
 * its first call. The shared constants and the `write_` helpers describe the same values twice,
 * once as expected fields and once as bits, so both have to change together. Where the bits carry
 * more than a record keeps, the expected value leaves it out. `long_membership()` stands apart
 * from the table and only builds bits, for a record of any permitted size.
 */
#include "core/games/sc2/native/records/testing/specimens.h"

#include "core/games/sc2/native/protocol.h"
#include "system/testing/results.h"

#include <algorithm>
#include <stdexcept>

namespace sc2::testing {
namespace {

using enum Specimen::Content;
using Specimens = std::vector<Specimen>;
using Bits = RecordBits;

constexpr std::uint32_t s2 = 0x5332;
/// Zero as a signed number. Signed numbers are sent as their distance from the smallest one.
constexpr std::uint64_t signed_zero = 0x8000'0000;

// `write_mira()` sends these fields in the same order.
ToonFullName const mira{2, s2, 1, "Mira"};
constexpr ToonHandle handle{2, s2, 1, 0x1122'3344'5566'7788};
constexpr ProfileAddress address{0xCAFE, 77};

void write_mira(Bits& to)
{
    to.bits(8, 2).bits(32, s2).bits(32, 1).toon_name("Mira");
}
// Sends `s2` before the 2, the other way round from `write_mira()` and from the fields of
// `handle`.
void write_handle(Bits& to)
{
    to.bits(32, s2).bits(8, 2).bits(32, 1).bits(64, handle.id);
}
// Takes 96 bits. In "friend's toon without a profile", 96 zeros take its place and no address is
// expected.
void write_address(Bits& to)
{
    to.bits(32, 0xCAFE).bits(64, 77);
}
// Filler for list entries that no expected record holds. As every bit is set, a decoder that
// miscounts the entries reads ones into the next field.
void write_word(Bits& to)
{
    to.bits(32, 0xFFFF'FFFF);
}
// Aligns to a byte first, so up to seven padding bits precede the 40 zero bytes.
void write_blank_handle(Bits& to)
{
    to.bytes(Bytes(40));
}

// clang-format off

void add_channels(Specimens& all)
{
    // The leading 0 means that the join succeeded. The record orders the numbers differently from
    // the wire: 17 is sent before 6, and 3 before 1028. Of the three flags at the end, the first
    // two are 0 and the last announces the 99.
    all.push_back({"public join", Plain,
        Bits(5, 27).bits(1, 0).bits(32, 17).bits(3, 6).zeros(64).bits(4, 5)
            .bits(1, 1).bits(16, 3).zeros(29).bits(2, 2).zeros(32).bits(16, 1028)
            .bits(1, 0).bits(1, 0).bits(1, 1).bits(32, 99),
        ChatJoin{true, 6, 17, 5, 1028, 3, {}, 99}});
    // Here the two bits after the 29 select a name, in "group join" two numbers, and in "public
    // join" the 1028 that the record keeps. The record also drops the 8 and 9, the configuration
    // and the 5, which belongs to the second of the three final optionals.
    all.push_back({"private join with a configuration", Rich,
        Bits(5, 27).bits(1, 0).bits(32, 17).bits(3, 1).bits(32, 8).bits(32, 9).bits(4, 3)
            .bits(1, 1).bits(16, 3).bits(29, 4).bits(2, 0).text(7, "den")
            .bits(1, 1).zeros(24).bits(3, 4).times(4, write_word).zeros(32).bits(3, 1).times(2, write_word)
            .bits(1, 1).bits(32, 5).bits(1, 0),
        ChatJoin{true, 1, 17, 3, {}, 3}});
    all.push_back({"group join", Rich,
        Bits(5, 27).bits(1, 0).bits(32, 17).bits(3, 1).zeros(64).bits(4, 3)
            .bits(1, 1).bits(16, 3).zeros(29).bits(2, 1).bits(16, 7).bits(32, 77).zeros(3),
        ChatJoin{true, 1, 17, 3, {}, 3}});
    // The last four zeros are absent optionals: the one that holds the channel's number and name
    // in the other joins, and the three after it.
    all.push_back({"nameless join", Plain, Bits(5, 27).bits(1, 0).bits(32, 17).bits(3, 2).zeros(64).bits(4, 1).zeros(4),
        ChatJoin{true, 2, 17, 1}});
    // The leading 1 selects the refusal, which carries the reason 10000 and, behind a flag, the
    // channel type.
    all.push_back({"refused join", Plain, Bits(5, 27).bits(1, 1).bits(16, 10000).bits(1, 1).bits(4, 5).bits(1, 0),
        ChatJoin{.channel_type = 5, .reason = 10000}});
    all.push_back({"invitation", Plain, Bits(5, 4).bits(4, 9).bits(32, 4411).bits(3, 7), ChatInvite{9, 7, 4411}});
    all.push_back({"channel list", Plain,
        Bits(5, 22).zeros(37).bits(6, 1).bits(8, 2).bits(16, 3).zeros(24).bits(16, 1028),
        ChannelList{{{2, 3, 1028}}}});
    all.push_back({"conferences", Plain,
        Bits(5, 24).bits(1, 1).bits(6, 1).bits(32, 500).zeros(8).bits(16, 100).zeros(3).bits(32, 0x3F40'0000).zeros(35)
            .bits(16, 2).zeros(29).bits(2, 2).bits(32, 0x656E'5553).bits(16, 1028).zeros(8).bits(16, 7),
        ConferenceDescriptions{{{500, 0x656E'5553, 1028, 2, 7, 100, 0x3F40'0000}}, true}});
    // The two lists count differently. The first sends 7 for seven words, the second sends 7 for
    // eight, because its count is sent less one.
    all.push_back({"conference with long lists", Rich,
        Bits(5, 24).bits(1, 0).bits(6, 1).bits(32, 500).zeros(24).bits(3, 7).times(7, write_word).zeros(32)
            .bits(3, 7).times(8, write_word).zeros(45).bits(2, 2).zeros(56).bits(16, 7),
        ConferenceDescriptions{{{.conference_id = 500, .sort_order = 7}}}});
    // The 32 zero bits are a signed number at distance 0 from the smallest one, hence `INT32_MIN`.
    // Zero itself would be `signed_zero`.
    all.push_back({"member counts", Plain,
        Bits(5, 26).bits(1, 1).zeros(27).bits(1, 1).bits(32, 0).bits(6, 1).zeros(23).bits(32, 500).bits(16, 65535)
            .bits(1, 1),
        ConferenceMemberCounts{{{500, 65535, true}}, true, INT32_MIN}});
}

void add_talk(Specimens& all)
{
    using enum MembershipChangeKind;
    // The length counts bytes, not characters: "hé" is three bytes in UTF-8. The record's first
    // field, 2, is sent last.
    all.push_back({"line", Plain, Bits(5, 11).bits(32, 0xFFFF'FFFF).text(10, "hé").bits(3, 2),
        ChatMessage{2, 0xFFFF'FFFF, "hé"}});
    all.push_back({"whisper", Plain, Bits(5, 19).then(write_mira).text(10, "psst"), ChatWhisper{mira, "psst"}});
    all.push_back({"echo", Plain, Bits(5, 30).zeros(18).text(10, "").then(write_mira), ChatWhisperEcho{{mira, ""}}});
    // The number of changes is sent less one, so 2 announces three. Each change starts with its
    // kind in two bits: 1 is `Join`, 0 is `Leave` and 2 is `Status`.
    all.push_back({"membership", Plain,
        Bits(5, 1).bits(1, 1).bits(3, 4).bits(6, 2)
            .bits(2, 1).bits(32, 17).bits(32, 900).bits(3, 1).bits(3, 5).then(write_mira)
            .bits(2, 0).bits(32, 18).bits(16, 70)
            .bits(2, 2).bits(32, 19).bits(3, 1).bits(2, 3).zeros(2),
        ChatMembership{4, true, {{Join, 17, 900, "Mira", mira},
                                 {.kind = Leave, .member_handle = 18, .reason = 70},
                                 {.kind = Status, .member_handle = 19, .party_status = PartyMemberStatus::Invited}}}});
    // Unlike the number of changes, the number of statuses is sent as it is: 7, then 2. The first
    // member is named twice, as "Old" and then as `mira`, and the later name is expected. The
    // second member's statuses, 6 and 7, leave nothing in the record.
    all.push_back({"every member status", Rich,
        Bits(5, 1).bits(1, 0).bits(3, 0).bits(6, 1)
            .bits(2, 1).bits(32, 17).bits(32, 900).bits(3, 7)
                .bits(3, 5).zeros(72).toon_name("Old")
                .bits(3, 1).bits(2, 1).bits(1, 1).bits(2, 3).bits(1, 1)
                .bits(3, 5).then(write_mira)
                .bits(3, 0).bits(8, 0).bits(8, 30)
                .bits(3, 2).bits(8, 9)
                .bits(3, 3).bits(2, 2).bits(8, 4).bits(1, 1)
                .bits(3, 4).bits(1, 1)
            .bits(2, 1).bits(32, 18).bits(32, 901).bits(3, 2).bits(3, 6).bits(1, 1).bits(3, 7),
        ChatMembership{0, false, {{Join, 17, 900, "Mira", mira, PartyMemberStatus::Online}, {Join, 18, 901}}}});
}

void add_friends(Specimens& all)
{
    using enum FriendUpdateOperation;
    FriendIdentity const account{FriendIdentity::Account{9001}};
    FriendIdentity const character{FriendIdentity::Character{s2, 2, 1, handle.id}};
    // Covers both kinds of identity. In an added or modified friend, two bits select the account
    // (1) or the character (0). In a removed one, a single bit does, with the values reversed: 0
    // is the account and 1 the character. The two name parts "Mira" and "of Korhal" are expected
    // as one name, joined by a space.
    all.push_back({"friends", Plain,
        Bits(3, 30).bits(1, 1).bits(1, 1).bits(7, 4)
            .bits(2, 0).bits(2, 1).bits(32, 9001).bits(1, 1).text(8, "Mira").text(8, "of Korhal").bits(1, 1)
            .text(7, "Mira#1")
                .then(write_address).bits(1, 0).bits(1, 1).text(9, "duo").bits(32, signed_zero).zeros(96)
            .bits(2, 2).bits(2, 0).then(write_handle).toon_name("Mi").zeros(96).bits(1, 0)
            .bits(2, 1).bits(1, 0).bits(32, 9001)
            .bits(2, 1).bits(1, 1).then(write_handle),
        FriendsPage{{{Add, {account, "Mira#1", "Mira of Korhal", "duo", address}}, {Modify, {character, "Mi"}},
                     {Remove, {account}}, {Remove, {character}}}, true}});
    // The update carries the text "brb" and the signed numbers -5 and 6. The record keeps only
    // which account was modified.
    all.push_back({"friend's presence", Rich,
        Bits(3, 30).bits(1, 0).bits(7, 1).bits(2, 2).bits(2, 2).bits(32, 9001)
            .bits(1, 1).bits(32, signed_zero - 5).text(9, "brb").bits(32, signed_zero + 6),
        FriendsPage{{{Modify, {account}}}}});
    // `s2` is sent once, inside the name, but expected twice: in the entry itself and in `mira`.
    all.push_back({"friend's toons", Plain,
        Bits(3, 6).bits(7, 1).then(write_mira).then(write_address).bits(32, 9001).bits(1, 1),
        FriendToonPage{{{9001, s2, address, mira}}, true}});
    all.push_back({"friend's toon without a profile", Plain,
        Bits(3, 6).bits(7, 1).then(write_mira).zeros(96).bits(32, 9001).bits(1, 0),
        FriendToonPage{{{9001, s2, {}, mira}}}});
    // The first name part is empty, yet the joining space stays, hence " Rook".
    all.push_back({"blocked accounts", Plain,
        Bits(3, 31).bits(1, 1).bits(1, 0).bits(7, 1).zeros(9).bits(32, 13).bits(1, 1).text(7, "Spam#1").zeros(20)
            .bits(1, 1).text(8, "").text(8, "Rook").bits(32, 2),
        AccountBlockPage{{{13, "Spam#1", " Rook", 2}}, false}});
    all.push_back({"blocked toons", Rich, Bits(3, 33).bits(7, 1).then(write_mira).bits(1, 1).bits(1, 1).bits(1, 1),
        StartupSummary{"toon-blocks", 1, true}});
}

void add_toons(Specimens& all)
{
    all.push_back({"toon list", Plain,
        Bits(15, 0).bits(6, 1).toon_name("Mira").bits(32, signed_zero).zeros(35 + 96).bits(32, 4),
        ToonList{{{"Mira", 4}}}});
    all.push_back({"toon selected", Plain,
        Bits(15, 6).zeros(96).then(write_handle).bits(32, 4).bits(32, signed_zero).toon_name("Mira"),
        ToonSelected{"Mira", 4, handle}});
    // The expected 6 equals 3 + 2 + 1, the lengths of the three outer lists. The words nested in
    // the second list don't add to it.
    all.push_back({"welcome", Rich,
        Bits(15, 10).bits(32, 0x5553).bits(4, 3).times(3, [](Bits& to) { to.then(write_blank_handle).bits(32, s2); })
            .zeros(1 + 32 + 31 + 32).text(8, "S2").zeros(128)
            .bits(3, 2).times(2, [](Bits& to) { to.zeros(73).bits(5, 2).times(2, write_word); })
            .bits(8, 1).zeros(4).then(write_blank_handle)
            .zeros(3 + 16).text(13, "[a-z]*").text(13, "[a-z]+").zeros(32),
        StartupSummary{"toon-welcome", 6}});
}

void add_profiles(Specimens& all)
{
    using Read = ProfileReadResult;
    // Two bits select the kind of result: 0 is `Start`, 1 `Block`, 2 `Failure` and 3 `Cache`. The
    // 8 is sent after the result but comes first in the record, so its place depends on the length
    // of the result.
    all.push_back({"profile start", Plain,
        Bits(14, 0).bits(2, 0).bits(32, 4).bits(32, 2).bits(32, 8), ProfileReadResponse{8, {Read::Start{4, 2}}}});
    // A literal can stand for these bytes only because none of them is zero. The view made from it
    // would end there.
    all.push_back({"profile block", Plain, Bits(14, 0).bits(2, 1).text(14, "\x01\xff").bits(32, 8),
        ProfileReadResponse{8, {Read::Block{{1, 255}}}}});
    all.push_back({"profile failure", Plain, Bits(14, 0).bits(2, 2).bits(16, 512).bits(32, 8),
        ProfileReadResponse{8, {Read::Failure{512}}}});
    all.push_back({"profile cached", Plain, Bits(14, 0).bits(2, 3).bits(32, 8),
        ProfileReadResponse{8, {Read::Cache{}}}});
    // The flag after the 8 is 0 when an address follows and 1 when a 16-bit reason does, as in
    // "address refused".
    all.push_back({"address found", Plain,
        Bits(14, 1).bits(32, 8).bits(1, 0).then(write_address), ProfileAddressQueryResponse{8, address}});
    all.push_back({"address refused", Plain, Bits(14, 1).bits(32, 8).bits(1, 1).bits(16, 3),
        ProfileAddressQueryResponse{8, {}, 3}});
    all.push_back({"name resolved", Plain,
        Bits(14, 3).then(write_mira).bits(16, 0).bits(1, 1).then(write_handle), ToonNameResolved{mira, 0, handle}});
    all.push_back({"name unknown", Plain, Bits(14, 3).then(write_mira).bits(16, 4).bits(1, 0),
        ToonNameResolved{mira, 4}});
    all.push_back({"settings", Rich, Bits(14, 4).bits(2, 1).text(8, "ab").then(write_address),
        StartupSummary{"profile-settings", 1}});
}

void add_clubs(Specimens& all)
{
    // The 2, 7, 40 and 3 are the numbers that `write_club()` sends for every club.
    auto const club = [](std::uint32_t id, std::string name) { return ClubSummary{id, name, 2, 7, true, 40, 3}; };
    // The rocket takes four bytes in UTF-8, so this name has 128 bytes, which still fits the 8-bit
    // length.
    auto const long_name = repeated("🚀", 32);
    auto const write_two = [&](Bits& to) { write_club(to, 101, long_name); write_club(to, 102, "Den"); };
    auto const write_adorned = [](Bits& to) {
        write_club(to, 101, "Den", "DEN", true);
        write_club(to, 102, "Hive", "H");
    };

    // The final `bytes({})` adds no data. It only extends the record to a whole byte.
    all.push_back({"club info", Plain, Bits(13, 55).zeros(1).bits(8, 2).then(write_two).zeros(32).bits(1, 1).bytes({}),
        ClubInfo{{club(101, long_name), club(102, "Den")}}});
    // The 41 zeros are the first bit, a count of 0 in eight bits and the 32 bits that follow the
    // clubs.
    all.push_back({"no club info", Plain, Bits(13, 55).zeros(41).bits(1, 1).bytes({}), ClubInfo{}});
    // The tags and the file are sent but not expected. They shift the fields behind them, so a
    // decoder that skips them wrongly gets the 3 or the second club wrong.
    all.push_back({"clubs with tags and files", Rich,
        Bits(13, 46).zeros(1).bits(8, 2).then(write_adorned).zeros(65).bits(8, 2).bits(8, 30).bits(8, 50).bytes({}),
        ClubSummaries{{club(101, "Den"), club(102, "Hive")}}});
    // Follows the layout of the specimen above up to the 255, which stands where that one has a 2.
    // Only eight bits and padding come after it. The 40 and 3 that `write_club()` sends are not
    // expected here.
    all.push_back({"clubs that the schema can't read", Rich,
        Bits(13, 46).zeros(1).bits(8, 1).then([](Bits& to) { write_club(to, 102, "Den"); }).zeros(65).bits(8, 255)
            .zeros(8).bytes({}),
        ClubSummaries{{{102, "Den", 2, 7, true}}}});
    // The same club appears twice, and both entries are expected: the search results keep
    // duplicates.
    all.push_back({"club search", Plain, Bits(13, 51).zeros(33).bits(8, 2).bits(32, 101).bits(32, 101),
        ClubSearch{{101, 101}}});
    all.push_back({"clan tag", Plain,
        Bits(13, 53).bits(32, 8).bits(16, 0).bits(1, 1).bits(32, 101).bits(1, 1).text(5, "DEN"),
        MemberClanTag{8, 0, 101, "DEN"}});
    // The two zeros stand for an absent club and an absent tag.
    all.push_back({"no clan", Plain, Bits(13, 53).bits(32, 8).bits(16, 11002).zeros(2), MemberClanTag{8, 11002}});
    all.push_back({"club invitation", Rich,
        Bits(13, 54).bits(2, 0).then(write_handle).bits(32, 101).bits(11, 4).zeros(16),
        ClubInviteAction{101, s2, 2, 1, handle.id}});
    all.push_back({"club settings", Rich, Bits(13, 57).text(13, ".*").text(13, "").times(5, write_word),
        StartupSummary{"club-settings"}});
}

void add_presence(Specimens& all)
{
    // The fourth bit of each entry is no flag: 0 announces a 16-bit number and 1 means there is
    // none. Without it, the first entry's bits 1, 0, 1, 0 give 0b1010. The second entry's 0, 1, 1
    // and, after the 12, 1 give 0b0111.
    all.push_back({"presence fields", Plain,
        Bits(4, 1).bits(7, 2)
            .bits(1, 1).bits(1, 0).bits(1, 1).bits(1, 1).bits(1, 0).bits(8, 255).bits(32, 0x50004)
            .bits(1, 0).bits(1, 1).bits(1, 1).bits(1, 0).bits(16, 12).bits(1, 1).bits(8, 25).bits(32, 0x10014),
        PresenceFields{{{0x50004, 255, {0b1010}}, {0x10014, 25, {0b0111}, 12}}}});
    // Each of the three lists has a 4-bit count, sent as it is. The entries of the last one take
    // 16 bits, not 32.
    all.push_back({"presence", Plain,
        Bits(4, 0).zeros(19).bits(1, 0).bits(32, 900).bits(32, 901).text(11, "\x01\x02").zeros(11)
            .bits(4, 1).bits(32, 5).bits(4, 2).bits(32, 6).bits(32, 7).bits(4, 1).bits(16, 1).zeros(9),
        PresenceUpdate{900, 901, {1, 2}, {5}, {6, 7}, {1}, true}});
    // The 23 zeros are the 11 that also precede the lists above and three 4-bit counts of 0.
    all.push_back({"presence with a target", Rich,
        Bits(4, 0).bits(19, 3).bits(1, 1).bits(32, 900).zeros(32).text(11, "").zeros(23).bits(1, 1).bits(1, 1)
            .bits(32, 12).bits(8, 4),
        PresenceUpdate{900}});
}

void add_connection(Specimens& all)
{
    auto const& metadata = NativeProtocol::builtin().metadata();
    // The header that "frame" should yield. There, choice 8 is sent in eight bits and the 5 as
    // `signed_zero + 5`. The struct carries its type, so that is looked up in the same built-in
    // protocol that decodes the bits.
    BsnStruct const timestamp{must(metadata.type_id_named("Battlenet::Frame::Header")),
        {{-1, "m_data", bsn::make_choice(8, {Int128{5}})}}};
    ContentHandle content;
    content.fill(0xAB);

    all.push_back({"frame", Plain,
        Bits(1, 13).text(14, "\x07").bits(8, 66).bits(6, 1).bits(8, 8).bits(32, signed_zero + 5),
        ConnectionMessageFrame{66, {timestamp}, {7}}});
    all.push_back({"sites", Plain,
        Bits(1, 14).bytes(Bytes(6)).bits(7, 3).times(3, [](Bits& to) { to.text(6, "").zeros(1); }),
        StartupSummary{"game-site-info", 3}});
    // The time is sent as its distance from the smallest signed number, and the sum still fits 32
    // bits. The numbers 8, 9 and 4 at the end are expected in reverse order.
    all.push_back({"cache page", Plain,
        Bits(11, 9).bits(6, 1).zeros(23).bytes(content).bits(32, signed_zero + 1'700'000'000).bits(32, 8).bits(16, 9)
            .bits(16, 4),
        CacheStreamItems{{{1'700'000'000, content}}, 4, 9, 8}});
    all.push_back({"empty season", Plain, Bits(10, 27).zeros(243), StartupSummary{"current-season", 0, false}});
    // The leading 1 selects the error, which gets a summary name of its own and has its code, 7,
    // in the place of the count.
    all.push_back({"season refused", Plain, Bits(10, 27).bits(1, 1).bits(16, 7),
        StartupSummary{"current-season-error", 7}});
    // The expected 4 is the sum of the numbers sent in 7, 9 and 9 bits: 1 + 1 + 2.
    all.push_back({"full season", Rich,
        Bits(10, 27).bits(1, 0).bits(1, 1).bits(7, 1).zeros(425).bits(9, 1).zeros(189)
            .zeros(42).bits(1, 1).zeros(48).bits(1, 1).zeros(105).bits(1, 1).zeros(16).bits(1, 1).zeros(32)
            .bits(1, 1).zeros(80)
            .bits(9, 2).zeros(150).zeros(149).bits(1, 1).zeros(32),
        StartupSummary{"current-season", 4, true}});
}

// clang-format on

} // namespace

// Appends one club as it appears in each club list. Names, tags and files are aligned to bytes, so
// its length in bits depends on where it starts.
void write_club(RecordBits& to, std::uint32_t id, std::string_view name, std::string_view tag, bool with_file)
{
    to.zeros(32).bits(32, 40).bits(32, id).bits(8, 7).text(8, name);
    // The last bit says whether a tag follows. An empty tag is therefore sent as absent, never as
    // a text of length 0.
    to.zeros(128).bits(1, 1).zeros(5).bits(8, 2).zeros(32).bits(32, signed_zero).bits(1, !tag.empty());
    if (!tag.empty())
        to.text(5, tag);
    // `with_file` serves as the flag and then as the number of repetitions, so the blank handle is
    // written once or not at all.
    to.zeros(25).bits(3, 1).bits(1, with_file).times(with_file, write_blank_handle);
    to.bits(32, 3).zeros(65);
}

Specimens const& specimens()
{
    // Built once, on the first call, and kept until the program ends, so references to specimens
    // stay valid between tests.
    static auto const all = [] {
        Specimens gathered;
        for (auto const add :
             {add_channels, add_talk, add_friends, add_toons, add_profiles, add_clubs, add_presence, add_connection})
            add(gathered);
        return gathered;
    }();
    return all;
}

Specimen const& specimen_named(std::string_view name)
{
    // Finds the first match, so a second specimen of the same name could not be reached. An
    // unknown name throws rather than returning null.
    auto const found = std::ranges::find(specimens(), name, &Specimen::name);
    if (found == specimens().end())
        throw std::invalid_argument("no such specimen");
    return *found;
}

// `members` must be from 1 to 64, since the count is sent less one in six bits. With 0, the header
// would announce 64 members and none would follow.
RecordBits long_membership(std::size_t members)
{
    // Each status holds 32,768 zero words, which is 128 KiB. With two of them per member, 64
    // members make a record of about 16 MiB.
    auto const write_licences = [](Bits& to) { to.bits(3, 0).bits(8, 1).bits(16, 32'768).zeros(32'768 * 32); };
    auto const write_join = [&](Bits& to) {
        to.bits(2, 1).bits(32, 17).bits(32, 900).bits(3, 2).times(2, write_licences);
    };
    return Bits(5, 1).bits(1, 0).bits(3, 0).bits(6, members - 1).times(members, write_join);
}

} // namespace sc2::testing
