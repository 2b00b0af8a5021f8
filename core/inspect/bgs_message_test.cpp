#include "core/inspect/bgs_message.h"

#include "core/inspect/inspect.h"
#include "core/inspect/testing/rows.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"
#include "system/testing/test_clock.h"

#include <gtest/gtest.h>

namespace inspect {
namespace {

using bgs::Header;

/// The rows below "body" for a message that a store has captured.
std::string body_rows(bgs::Method method, std::string_view body)
{
    TestClock const clock;
    CaptureStore store(clock);
    auto const message = hex("0000" + std::string(body));
    store.push_bgs_message(Direction::Incoming, Header::request(method, 1), message.size() - 2, message);
    auto const record = opened(inspected_records_since({}, store).at(0));
    return rows_text(std::span(record.fields).subspan(3));
}

TEST(BgsDissection, NamesServiceAndMethod)
{
    auto const names = [](std::optional<Header> header, std::optional<RpcIdentity> identity) {
        auto const record = inspect_bgs({.header = std::move(header), .rpc_identity = identity});
        return fmt::format("{}|{}|{}|{}", record.service, record.summary, record.message_name, record.command);
    };
    EXPECT_EQ(names(Header::response(7), RpcIdentity{0x65446991, 1}),
              "BGS · Connection|Connect response|bnet.protocol.connection.ConnectionService::Connect|1");
    EXPECT_EQ(names(Header{}, RpcIdentity{0xFA0796FF, 3}),
              "BGS · Presence|Method 3|bnet.protocol.presence.PresenceService::Method 3|3");
    EXPECT_EQ(names(Header{.token = 7}, RpcIdentity{0x12345678, 256}), "BGS · Unknown|Method 256|BGS RPC token 7|255");
    EXPECT_EQ(names(Header{.is_response = true}, {}), "BGS · Unknown|Message response|BGS RPC token 0|255");
    EXPECT_EQ(names({}, {}), "BGS · Unknown|Malformed message|BGS malformed WebSocket message|255");

    constexpr std::pair<std::uint32_t, char const*> services[] = {
        {0x0DECFC01, "Authentication"}, {0x71240E35, "Authentication Client"},
        {0xBBDA171F, "Challenge"},      {0x3FC1274D, "Game Utilities"},
        {0x62DA0891, "Account"},        {0x1E688C05, "Session"},
        {0x0888C0D9, "Channel"},
    };
    for (auto const& [hash, name] : services)
        EXPECT_EQ(inspect_bgs({.header = Header{}, .rpc_identity = RpcIdentity{hash}}).service,
                  std::string("BGS · ") + name);
}

TEST(BgsDissection, ListsFieldsUpToTheFirstMalformedOne)
{
    auto const rows = [](std::string_view bytes) { return rows_text(inspect_bgs({.bytes = hex(bytes)}).fields); };
    EXPECT_EQ(rows("0007 5d01020304 6001  089601 0a03616263 1200 190100000000000000 2201ff 0b 0801"),
              R"(message = 34 bytes (BGS RPC message) 0..272 header
 message.header_length = 7 (uint16 big-endian) 0..16 header
header = 7 bytes (protobuf message) 16..72 header
 header.service_hash = 0x04030201 (protobuf fixed32) 16..56 header
 header.field_12 = 1 (protobuf varint) 56..72 header
body = 25 bytes (protobuf message) 72..272
 body.field_1 = 150 (protobuf varint) 72..96
 body.field_1[1] = abc (protobuf string) 96..136
  body.field_1[1].value = abc (string contents) 112..136
 body.field_2 =  (protobuf string) 136..152
 body.field_3 = 0x0000000000000001 (protobuf fixed64) 152..224
 body.field_4 = 1 bytes · ff (protobuf bytes) 224..248
  body.field_4.value = 1 bytes · ff (byte contents) 240..248
)");
    EXPECT_EQ(rows("0064 0a05 61"), R"(message = 5 bytes (BGS RPC message) 0..40 header
 message.header_length = 100 (uint16 big-endian) 0..16 header
header = 100 bytes (protobuf message) 16..40 header
)");
    EXPECT_EQ(rows_text(inspect_bgs({.bytes = {0}, .note = "too short"}).fields),
              "message = 1 bytes (BGS RPC message) 0..8 header\nerror = too short (decode error) 0~8 header\n");

    SeededRandom random;
    for (int round = 0; round < 2000; ++round) {
        auto noise = random.noise(40);
        noise.insert(noise.begin(), {0, static_cast<std::uint8_t>(random.below(20))});
        ASSERT_EQ(stray_rows(inspect_bgs({.bytes = noise})), "") << to_hex(noise);
    }
}

TEST(BgsDissection, LimitsTheNumberOfRows)
{
    Bytes flood(4 << 20, 0x08);
    flood[0] = flood[1] = 0;
    auto const record = inspect_bgs({.bytes = flood});
    EXPECT_LT(record.fields.size(), 200'000u);
    EXPECT_EQ(record.fields.back().path, "body.rest");
    EXPECT_EQ(record.fields.back().end_bit, record.bit_length);
}

TEST(BgsDissection, ShowsOnlyBlankedBytesAsRedacted)
{
    EXPECT_EQ(body_rows(bgs::method::on_logon_complete, "4a020102 3a012a"),
              R"( body.field_9 = <redacted> (protobuf bytes) 16..48
  body.field_9.value = <redacted> (byte contents) 32..48
 body.field_7 = * (protobuf string) 48..72
  body.field_7.value = * (string contents) 64..72
)");
    EXPECT_EQ(body_rows(bgs::method::on_logon_complete, "0801 4a7f" + std::string(100, '1')),
              " body.field_1 = 1 (protobuf varint) 16..32\n body.rest = <redacted> (redacted bytes) 32..448\n");
    EXPECT_TRUE(body_rows(bgs::method::process_client_request, "0a05 1203 320107")
                    .starts_with(" body.field_1 = 5 bytes · 120332012a · partly <redacted> "));
}

} // namespace
} // namespace inspect
