#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/bsn/testing/trial_protocol.h"
#include "core/games/sc2/native/records/testing/record_bits.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2 {
namespace {

using testing::RecordBits;

TypeId type_named(std::string_view short_name)
{
    return must(NativeProtocol::builtin().metadata().type_id_named("Battlenet::" + std::string(short_name)));
}

/// The members in wire order, or the error text.
std::string read_as(std::string_view type, RecordBits const& bits)
{
    auto reader = must(bsn::BitReader::create(bits.written(), bits.size(), 11));
    auto const traced = bsn::decode_value_traced(NativeProtocol::builtin(), reader, type_named(type));
    if (!traced)
        return traced.error().detail().substr(0, traced.error().detail().find(';'));

    EXPECT_EQ(reader.remaining(), 0u);
    std::string text;
    for (auto const& field : traced->traces) {
        if (field.depth == 1)
            text += fmt::format("{}={} ", field.path.substr(field.path.find('.') + 1), field.value);
    }
    return text;
}

TEST(WireLayoutRegistration, RefusesALayoutThatDoesNotMatchItsType)
{
    constexpr std::pair<char const*, char const*> cases[] = {
        {"empty", "struct wire layout empty Trial has 0 fields, expected 2"},
        {"generated (0, 0), (2, 0)", "struct wire layout generated Trial references field 2 outside 0..2"},
        {"captured (1, 0), (1, 0)", "struct wire layout captured Trial repeats field 1"},
        {"identity\n- wire: identity",
         "type Battlenet::Client::Trial (#900000) already has a wire-layout registration"},
        {"verified reflection", "type Battlenet::Client::Trial (#900000) is not marked Obfuscated"},
    };
    std::string const type = "Battlenet::Client::Trial (id 900000) (Struct)\n- 0 a: (Bool)\n- 1 b: (Bool)\n- wire: ";
    for (auto const& [order, refusal] : cases)
        EXPECT_EQ(error_text(testing::protocol_with(type + order)), std::string("bsn protocol error: ") + refusal);
}

TEST(WireLayoutRegistration, ReportsWhichWireOrdersAreVerified)
{
    using Kind = WireLayoutStatus::Kind;
    std::pair<char const*, WireLayoutStatus> const cases[] = {
        {"Toon::FullName", {Kind::NotObfuscated}},
        {"Frame::Header", {Kind::Unregistered}},
        {"Club::ClubChangeInfo", {Kind::Unverified}},
        {"MatchMaker::Announce", {Kind::Unverified}},
        {"Client::Chat::StatusChangeRequest", {Kind::VerifiedReflection}},
        {"Client::Chat::Message", {Kind::Labelled, "empty Chat::Message"}},
        {"Conference::CategoryDescription", {Kind::Labelled, "generated Conference::CategoryDescription"}},
        {"Client::Achievement::Data", {Kind::Labelled, "identity Client::Achievement::Data"}},
        // The schema marks as assumed: two whole types, a member, a wire order, and a member of an inner type.
        {"Client::Club::GetToonClubsResponse", {Kind::Unverified}},
        {"Client::Club::GetClubInfoResponse", {Kind::Unverified}},
        {"Client::Chat::WhisperRecv", {Kind::Unverified}},
        {"PacketInfo", {Kind::Unverified}},
        {"Client::Toon::ToonList", {Kind::Unverified}},
    };
    for (auto const& [name, status] : cases)
        EXPECT_EQ(must(NativeProtocol::builtin().wire_layout_status(type_named(name))), status) << name;
}

TEST(CustomLayouts, ClubUserTextHasAtMost4096BytesAndIsInboundOnly)
{
    auto const with_text = [](std::string_view text) {
        return RecordBits(0, 0).bits(32, 0x8000'0005).bits(3, 0).text(13, text).zeros(136);
    };
    EXPECT_EQ(read_as("Club::ClubUserText", with_text("g\xFFg")),
              "m_created=5 m_links=0 items m_text=g\uFFFDg m_author=4 fields ");
    EXPECT_TRUE(read_as("Club::ClubUserText", with_text(std::string(4096, 'g'))).starts_with("m_created"));
    EXPECT_EQ(read_as("Club::ClubUserText", with_text(std::string(4097, 'g'))),
              "generated string length 4097 exceeds 4096");

    EXPECT_EQ(NativeProtocol::builtin().encode_struct({}, type_named("Club::ClubUserText")).error().detail(),
              "club user text is inbound-only");
}

TEST(CustomLayouts, ClubSummaryInfoAcceptsANameOf32FourByteCharacters)
{
    auto const name = testing::repeated("\U0001F680", 32);
    auto bits = RecordBits(0, 0).bits(32, bsn::fourcc("enUS")).bits(32, 12).bits(32, 77).bits(8, 1).text(8, name);
    bits.zeros(6 + 96).bits(32, 2).bits(8, 1).bits(32, bsn::fourcc("Game")).bits(32, 0x8000'0005);
    bits.bits(1, 1).text(5, "GG").zeros(25).bits(3, 0);
    EXPECT_EQ(read_as("Club::ClubSummaryInfo", bits),
              "m_locale=enUS m_memberCount=12 m_id=77 m_category=1 m_name=" + name +
                  " m_recordAddress=2 fields m_flags=2 m_type=1 m_program=Game m_created=5 m_tag=GG "
                  "m_fileHandles=0 items ");
}

TEST(CustomLayouts, CategoryDescriptionDropsItsGeneratedFields)
{
    auto const category = [](unsigned words, std::function<void(RecordBits&)> const& variant) {
        auto bits = RecordBits(0, 0).bits(32, 1000).zeros(24).bits(3, words).zeros(32 * words + 32);
        bits.bits(3, 0).zeros(32 + 16 + 29).then(variant).bits(8, 4).bits(16, 9);
        return read_as("Conference::CategoryDescription", bits);
    };
    auto const text_of = [](std::size_t length) {
        return [=](RecordBits& bits) { bits.bits(2, 0).text(7, std::string(length, 'x')); };
    };
    auto const numbers = [](unsigned variant) { return [=](RecordBits& bits) { bits.bits(2, variant).zeros(48); }; };

    constexpr auto members = "m_name=1000 generated=ignored m_id=4 m_sortOrder=9 ";
    EXPECT_EQ(category(4, text_of(124)), members);
    EXPECT_EQ(category(0, numbers(2)), members);
    EXPECT_EQ(category(1, numbers(3)), members);
    EXPECT_EQ(category(5, numbers(2)), "generated category array count 5 exceeds four");
    EXPECT_EQ(category(0, numbers(1)), "unsupported generated category variant 1");
    EXPECT_EQ(category(0, text_of(125)), "generated category string length 125 exceeds 124");
}

} // namespace
} // namespace sc2
