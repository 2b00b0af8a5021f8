/*
 * Tests the capture path from incoming messages to stored records: limits, sign-out,
 * notifications, the pairing of requests and responses, and the removal of secrets. A last test
 * covers the order of traced fields. Most tests use the fixture's own store and test clock. Those
 * that call the free capture functions read the newest record of the process-wide store instead.
 */
#include "core/capture/capture.h"

#include "core/capture/capture_store.h"
#include "core/capture/field_trace.h"
#include "core/games/sc2/metadata/schema.h"
#include "core/games/sc2/native/protocol.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"
#include "system/testing/test_clock.h"

#include <gtest/gtest.h>

#include <thread>

namespace inspect {
namespace {

using bgs::Header;
using enum Direction;
namespace method = bgs::method;

struct Capture : testing::Test {
    /// Adds a message and returns its record.
    BgsCapture captured(Direction direction, Header const& header, Bytes const& body = {})
    {
        // The body stands for the whole message, so the record's bytes can be compared with the
        // body alone.
        store.push_bgs_message(direction, header, body.size(), body);
        // The store must be listening here, or this would read an older record or an empty list.
        return std::get<BgsCapture>(*store.records_since().back().traffic);
    }

    // Declared before the store, which keeps a reference to it.
    TestClock clock;
    CaptureStore store{clock};
};

TEST_F(Capture, KeepsTheNewestRecordsAndNeverReusesASequenceNumber)
{
    // The records get the numbers 0 to 512. The limit is 512 records, so number 0 is dropped.
    for (int i = 0; i < 513; ++i)
        store.push(HttpCapture{});
    auto const records = store.records_since();
    ASSERT_EQ(records.size(), 512u);
    EXPECT_EQ(records.front().sequence, 1u);
    EXPECT_EQ(records.front().captured_at_ms, 1'700'000'000'000u);
    EXPECT_EQ(store.records_since(510).size(), 2u);

    store.clear();
    store.set_paused(true);
    store.push(HttpCapture{});
    // A request seen during a pause isn't remembered, so the response to token 1 below stays
    // unidentified.
    store.push_bgs_message(Outgoing, Header::request(method::logon, 1), 0, {});
    store.set_paused(false);
    EXPECT_FALSE(captured(Incoming, Header::response(1)).rpc_identity);
    // The two pushes during the pause used no numbers, so the response follows 512 directly.
    EXPECT_EQ(store.records_since().front().sequence, 513u);
}

TEST_F(Capture, LimitsTheMemoryOfEveryKindOfRecord)
{
    constexpr std::size_t mebibyte = 1 << 20;
    std::string const long_target(mebibyte, 'a');
    std::pair<char const*, CapturedTraffic> const cases[] = {
        {"a native record", NativeCapture{.bytes = Bytes(mebibyte)}},
        {"an RPC message", BgsCapture{.bytes = Bytes(mebibyte)}},
        {"an HTTP body", HttpCapture{.body = Bytes(mebibyte)}},
        {"an HTTP target", HttpCapture{.target = long_target}},
        {"tiny HTTP headers", HttpCapture{.headers = http::Headers(mebibyte / sizeof(http::Headers::value_type))}},
    };
    for (auto const& [name, traffic] : cases) {
        store.clear();
        // Forty records of about 1 MiB exceed the 32 MiB limit in each case. At most 32 can stay,
        // and 8 of those with a long target, which counts four times.
        for (int count = 0; count < 40; ++count)
            store.push(traffic);
        EXPECT_LE(store.records_since().size(), 32u) << name;
        EXPECT_GE(store.records_since().size(), 8u) << name;
        EXPECT_EQ(store.records_since().back().sequence, store.newest_sequence()) << name;
    }

    auto header = Header::request(method::echo, 1);
    header.forward_targets.resize(1000);
    EXPECT_TRUE(captured(Incoming, header).header->forward_targets.empty()) << "the bytes still contain them";

    // Each "0a0101" is field 1 with one byte of content. A mebibyte holds about 349,500 of them,
    // far more than the 100,000 ranges recorded singly.
    Bytes const tiny_secrets = [] {
        Bytes fields;
        while (fields.size() < mebibyte)
            append(fields, hex("0a0101"));
        return fields;
    }();
    // No request has token 2, so every length-delimited value counts as secret. After 100,000
    // ranges the remainder is blanked as one, which gives the limit of 100,001.
    auto const message = captured(Incoming, Header::response(2), tiny_secrets);
    EXPECT_LE(message.blanked.size(), 100'001u);
    EXPECT_EQ(message.bytes.back(), '*');
}

TEST_F(Capture, DropsLateRecordsOfASignedOutAccount)
{
    std::atomic signed_out = false;
    std::thread session([&] {
        // The thread serves account 0 and keeps pushing through both entry points while the main
        // thread signs out.
        store.serve_account();
        while (!signed_out) {
            store.push(HttpCapture{.target = "old"});
            store.push_bgs_message(Outgoing, Header::request(method::echo, 1), 0, {});
        }
        // The store is at account 1 by now and the thread still at 0, so this record is dropped.
        // Serving the account again lets the next one in.
        store.push(HttpCapture{.target = "late"});
        store.serve_account();
        store.push(HttpCapture{.target = "new"});
    });
    // Waits until the thread's records arrive, so that the sign-out has something to remove and
    // hits a busy thread.
    while (store.records_since().size() < 2)
        std::this_thread::yield();
    store.forget_account();
    // Holds even though the thread is still pushing, as its records no longer count.
    EXPECT_TRUE(store.records_since().empty());
    signed_out = true;
    session.join();

    auto const records = store.records_since();
    ASSERT_EQ(records.size(), 1u);
    EXPECT_EQ(std::get<HttpCapture>(*records.front().traffic).target, "new");
}

TEST_F(Capture, NotifiesAWatcherOnceUntilItReads)
{
    int wakes = 0;
    // The optional lets the test destroy the receiver midway.
    auto watcher = std::optional(store.watch());
    watcher->on_news([&] { ++wakes; });
    store.push(HttpCapture{});
    // The first message is still unread, so this push doesn't wake the watcher again.
    store.push(HttpCapture{});
    EXPECT_EQ(wakes, 1);

    EXPECT_TRUE(watcher->try_receive());
    store.set_paused(true);
    store.push(HttpCapture{});
    EXPECT_EQ(wakes, 1);
    store.set_paused(false);
    // RPC messages reach the watchers by the same way as other records.
    captured(Outgoing, Header::request(method::connect, 1));
    EXPECT_EQ(wakes, 2);

    EXPECT_TRUE(watcher->try_receive());
    watcher.reset();
    // The closed watcher is removed during this push, and its callback doesn't run.
    store.push(HttpCapture{});
    EXPECT_EQ(wakes, 2);
}

TEST_F(Capture, IdentifiesAResponseByItsRequest)
{
    captured(Outgoing, Header::request(method::logon, 7));
    // Replaces the logon request, which has the same token and direction.
    captured(Outgoing, Header::request(method::connect, 7));
    // Has the same token too, but awaits an outgoing answer, so it doesn't disturb the request
    // above.
    captured(Incoming, Header::request(method::echo, 7));
    EXPECT_EQ(captured(Incoming, Header::response(7)).rpc_identity, method::connect);
    EXPECT_EQ(captured(Outgoing, {.token = 7, .is_response = true}).rpc_identity, method::echo);
    // The first response used up the request, so a repeated one finds nothing.
    EXPECT_FALSE(captured(Incoming, Header::response(7)).rpc_identity);

    EXPECT_EQ(captured(Incoming, {.size = 10}, Bytes(12)).note, "header declares 10 body bytes, received 12");
}

TEST_F(Capture, ForgetsTheOldestOfTooManyUnansweredRequests)
{
    // There is room for 512 pending requests, so the one with token 512 pushes out token 0, and
    // token 1 remains.
    for (std::uint32_t token = 0; token < 513; ++token)
        store.push_bgs_message(Incoming, Header::request(method::echo, token), 0, {});
    EXPECT_FALSE(captured(Outgoing, Header::response(0)).rpc_identity);
    EXPECT_TRUE(captured(Outgoing, Header::response(1)).rpc_identity);
}

TEST_F(Capture, BlanksSecretsInMalformedAndUnknownMessages)
{
    auto const result = Header::request(method::on_logon_complete, 1);
    // Tag 4a is field 9, the secret of this message, and 3a is field 7, which stays. Both
    // occurrences of field 9 are blanked, but their tags and lengths are kept.
    EXPECT_EQ(captured(Incoming, result, hex("3a01 61  4a02 0102  4a01 03")).bytes, hex("3a01 61  4a02 2a2a  4a01 2a"));
    // The field declares 9 bytes and has 2, so parsing fails there. Everything from its tag to the
    // end is blanked.
    EXPECT_EQ(captured(Incoming, result, hex("3a01 61  4a09 0102")).bytes, hex("3a01 61  2a2a 2a2a"));
    // The response to a request sent during a pause must not be paired with an older request of the same token.
    captured(Outgoing, Header::request(method::logon, 5));
    store.set_paused(true);
    store.push_bgs_message(Outgoing, Header::request(method::generate_web_credentials, 5), 0, {});
    store.set_paused(false);
    // With no known request, each length-delimited value is blanked, while the number in field 2
    // stays. Paired with the logon request, the two secret bytes would have been kept.
    EXPECT_EQ(captured(Incoming, Header::response(5), hex("0a02 0102  1003")).bytes, hex("0a02 2a2a  1003"));

    capture_malformed_bgs_message(hex("0002 2803 0102"), 4, "too short");
    auto const malformed = std::get<BgsCapture>(*capture_store().records_since().back().traffic);
    EXPECT_EQ(malformed.bytes, hex("0002 2803 2a2a"));
    EXPECT_EQ(malformed.note, "too short");

    SeededRandom random;
    for (int round = 0; round < 300; ++round) {
        auto noise = random.noise(12);
        // Wraps the noise in field 1, so that the search for nested secrets enters it and meets
        // malformed bytes at a deeper level.
        noise.insert(noise.begin(), {0x0a, static_cast<std::uint8_t>(noise.size())});
        store.clear();
        // What gets blanked depends on the noise, but the length must not change.
        ASSERT_EQ(captured(Incoming, Header::request(method::process_client_request, 1), noise).bytes.size(),
                  noise.size());
    }
}

TEST_F(Capture, BlanksAWebTokenOfAnyTextOrByteType)
{
    constexpr auto route = sc2::logon_route::web_token;
    // Gives a struct with unknown members three known ones, so the test can place the token in a
    // text and in a byte string, next to a number.
    auto const protocol = must(sc2::NativeProtocol::load(
        strings::replace_all(sc2::builtin_schema_text(), "(id 1513) (Struct): members unknown",
                             "(id 1513) (Struct)\n"
                             "- 0 m_text: (String, 0..63 characters (6 bits))\n"
                             "- 1 m_bytes: (ByteString, 0..255 bytes in 8 bits)\n"
                             "- 2 m_number: Battlenet::u8")));
    auto const record_with = [&](std::string const& token) {
        return must(protocol.encode_struct(route, must(protocol.record_type_for_route(route)),
                                           {{"m_text", token}, {"m_bytes", to_bytes(token)}, {"m_number", 7}}));
    };

    auto const record = record_with("secret");
    capture_native_record(protocol, Incoming, sc2::RoutingHeader::of(route), record, 8 * record.size());
    // The expected record is encoded from six asterisks, as many as "secret" has characters.
    // Equality thus shows that both token fields were blanked and that the number 7 and the layout
    // survived.
    EXPECT_EQ(std::get<NativeCapture>(*capture_store().records_since().back().traffic).bytes, record_with("******"));
}

// Names match in any case but not by prefix, so "cookie2" keeps its value, whose tab counts as
// plain text. The accented letter isn't ASCII and makes its value binary.
TEST_F(Capture, RedactsHeadersByTheirWholeName)
{
    EXPECT_EQ(
        redact_headers({{"COOKIE", "a"}, {"cookie2", "b\tc"}, {"Authorization", "d"}, {"Server", "é"}}),
        (http::Headers{
            {"COOKIE", "<redacted>"}, {"cookie2", "b\tc"}, {"Authorization", "<redacted>"}, {"Server", "<binary>"}}));
}

TEST(FieldTraces, AreSortedAsATree)
{
    FieldTraces const traced{{"short", "", "", 11, 12, 2}, {"twin", "", "", 11, 12, 2},  {"long", "", "", 11, 20, 2},
                             {"empty", "", "", 20, 20, 1}, {"outer", "", "", 11, 20, 1}, {"route", "", "", 0, 11, 1}};
    std::string order;
    for (auto const& field : TracedRecord<int>::finish(0, traced, "Record", "2 fields", 11, 20).fields)
        order += field.path + " ";
    // Of the three numbers in each entry, a smaller first one goes first, then a larger second
    // one, then a smaller third one. So "outer" precedes "long", which has the same range, and
    // "short" and "twin" tie and keep their input order. The "value" entry is added by `finish`.
    EXPECT_EQ(order, "route value outer long short twin empty ");
}

} // namespace
} // namespace inspect
