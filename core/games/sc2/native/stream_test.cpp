/*
 * Runs a `NativeClient` against the server's end of a test connection, to which the tests write
 * raw bytes. They cover how records are cut from the stream, what survives a timeout or failure,
 * what the traces reveal and when protection starts. The fixture passes the environment variables
 * explicitly, so the variables of the test process have no influence. The last test drives the
 * `NativeTransport` directly, because it needs no decoding.
 */
#include "core/games/sc2/native/stream.h"

#include "core/capture/capture_store.h"
#include "core/games/sc2/native/records/testing/specimens.h"
#include "core/games/sc2/native/testing/connection.h"
#include "system/testing/processor_time.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

#include <thread>

namespace sc2 {
namespace {

using testing::patience;
using testing::RecordBits;

// Builds the server's chat record, whose channel comes last on the wire but first in
// `ChatMessage`. The text starts at a byte boundary: the 11 + 32 + 10 bits before it are filled up
// to 56, or 7 bytes.
Bytes chat_line(std::string_view text)
{
    return RecordBits(5, 11).bits(32, 17).text(10, text).bits(3, 2).written();
}

class NativeStream : public ::testing::Test {
protected:
    // Takes over the stream, so a test can make only one client from `connection.client`.
    NativeClient client_on(std::unique_ptr<net::Stream> stream, Environment::Variables variables = {})
    {
        return {NativeProtocol::builtin(), std::move(stream), patience, Environment(std::move(variables))};
    }

    void serve(ByteView bytes) { must(connection.server->write(bytes, patience)); }

    testing::Connection connection = testing::connect_ends();
};

TEST_F(NativeStream, ReadsRecordsThatArriveByteByByte)
{
    auto client = client_on(testing::byte_by_byte(std::move(connection.client)));
    serve(chat_line("hi"));
    // Command 5 without a slot. The top bit of 85 is the high bit of the nine-bit result, which
    // makes it 256 + 42.
    serve(hex("852a"));
    // This record and the next have routes that are skipped by length: 2 + 36 = 38 and 2 + 16 = 18
    // bytes. With a wrong length, the chat line after them would be cut at the wrong place.
    serve(RecordBits(13, 50).bytes(Bytes(36, 0xFF)).written());
    serve(RecordBits(12, 0).bytes(Bytes(16, 0xFF)).written());
    serve(chat_line("again"));

    auto const line = must(client.read_record());
    EXPECT_EQ(line.record, NativeRecord(ChatMessage{2, 17, "hi"}));
    EXPECT_EQ(std::tuple(line.header.route(), line.body_bits, line.byte_length, line.type_id),
              std::tuple(Route{5, 11}, 64, 10, 1851));
    EXPECT_EQ(must(client.read_record()).record, NativeRecord(CommandResponse{5, 256 + 42}));
    EXPECT_EQ(must(client.read_record()).record, NativeRecord(ChatMessage{2, 17, "again"}));
    EXPECT_FALSE(client.has_buffered_bytes());
}

TEST_F(NativeStream, LongRecordIsNotDecodedAgainForEveryReceivedBlock)
{
    auto const record = testing::long_membership(1).written();
    auto const start = processor_time();
    // Decodes the record outside the stream to get a time to compare with, so the limit below
    // adapts to the machine.
    EXPECT_TRUE(testing::decode_both_ways(record).agree());
    auto const before = processor_time();

    auto client = client_on(std::move(connection.client));
    // Writes on a second thread, because a long write could otherwise block before the reading
    // starts.
    std::jthread const server([&] { serve(record); });
    EXPECT_EQ(must(client.read_record()).byte_length, record.size());
    // Decoding again for each block would take time that grows with the square of the length.
    EXPECT_LT(processor_time() - before, 10 * (before - start));
}

TEST_F(NativeStream, TimedOutOrWokenReadLosesNoData)
{
    auto client = client_on(std::move(connection.client));
    auto const line = chat_line("slowly");
    // The text starts at byte 7, so the record is split after "sl".
    serve(ByteView(line).first(9));

    client.set_read_timeout(1ms);
    // Repeats short reads until the first part has arrived, and each of them must end as a
    // timeout.
    while (!client.has_buffered_bytes())
        ASSERT_TRUE(client.read_record().error().is_timeout());

    net::Waker const waker;
    client.set_waker(waker);
    // Without a time limit, only the waker can end the next read.
    client.set_read_timeout(net::forever);
    std::jthread const commands([&] { waker.wake(); });
    EXPECT_TRUE(client.read_record().error().is_timeout());

    serve(ByteView(line).subspan(9));
    EXPECT_EQ(must(client.read_record()).record, NativeRecord(ChatMessage{2, 17, "slowly"}));
}

TEST_F(NativeStream, IgnoredRecordsDoNotExtendTheTimeout)
{
    auto client = client_on(testing::byte_by_byte(std::move(connection.client)));
    serve(RecordBits(13, 50).bytes(Bytes(36)).written());
    serve(chat_line("at last"));

    // With no time left, a read gets a single receive, which isn't enough for either record when
    // bytes come one by one.
    client.set_read_timeout(0s);
    auto const overdue = client.read_record();
    ASSERT_FALSE(overdue);
    EXPECT_TRUE(overdue.error().is_timeout());

    client.set_read_timeout(patience);
    EXPECT_EQ(must(client.read_record()).record, NativeRecord(ChatMessage{2, 17, "at last"}));
}

TEST_F(NativeStream, TraceShowsOnlyTheHeaderOfSignInRecords)
{
    auto client = client_on(std::move(connection.client), {{"OMBRIVANTEL_PARTY_TRACE", ""}});
    // Slot 0 and command 16 give the header bytes 50 00, the only ones that the trace may show.
    serve(RecordBits(0, 16).bytes(to_bytes("a web token")).written());

    ::testing::internal::CaptureStderr();
    EXPECT_FALSE(client.read_record());
    auto const trace = ::testing::internal::GetCapturedStderr();
    EXPECT_TRUE(trace.ends_with("; buffer=5000\n")) << trace;
}

TEST_F(NativeStream, UndecodableRecordStaysBufferedAndIsTraced)
{
    auto client =
        client_on(std::move(connection.client), {{"OMBRIVANTEL_PARTY_TRACE", ""}, {"OMBRIVANTEL_CHAT_PROBE", ""}});
    // 52 f8 is a complete record of 12 bits whose four fill bits are set. 68 05 is command 40 of
    // slot 5, which has no decoder, and ff follows it.
    serve(hex("52 f8 68 05 ff"));

    ::testing::internal::CaptureStderr();
    EXPECT_TRUE(client.read_record());
    auto const failure = client.read_record();
    EXPECT_EQ(::testing::internal::GetCapturedStderr(),
              "ombrivantel: ignored non-zero inbound unused bits slot=Some(0) command=18 type=1520 logical_bits=12 "
              "unused_bits=4 unused_value=15\n"
              "ombrivantel: failed inbound route slot=Some(5) command=40 at bit 11: unsupported native record route "
              "slot=5 command=40; buffer=6805ff\n"
              "ombrivantel: probe <- UNMAPPED slot=5 command=40 buffered=3 head=6805ff\n");

    ::testing::internal::CaptureStderr();
    // The failed record wasn't consumed, so the second read meets the same bytes and the same
    // error.
    EXPECT_EQ(error_text(client.read_record()), error_text(failure));
    ::testing::internal::GetCapturedStderr();
}

TEST_F(NativeStream, ReportsAConnectionClosedWithinARecord)
{
    auto client = client_on(std::move(connection.client), {{"OMBRIVANTEL_LOBBY_PROBE", ""}});
    // Begins a chat record, which needs 7 bytes before its text even starts.
    serve(hex("4b05000000"));
    connection.server.reset();

    ::testing::internal::CaptureStderr();
    auto const error = client.read_record().error();
    EXPECT_EQ(::testing::internal::GetCapturedStderr(),
              "ombrivantel: probe <- EOF with 5 buffered byte(s) head=4b05000000\n");
    EXPECT_TRUE(error.is_closed());
    EXPECT_EQ(error.to_string(), "native Battle.net connection closed");
}

// The encrypted bytes were computed without `Rc4State`.
TEST_F(NativeStream, ProtectionAppliesToBufferedBytesButNotToCaptures)
{
    auto client = client_on(std::move(connection.client));
    // A plain response, followed by the first three bytes of two encrypted ones.
    serve(hex("0100 b266 9b"));
    EXPECT_EQ(must(client.read_record()).record, NativeRecord(CommandResponse{1, 0}));
    ASSERT_TRUE(client.has_buffered_bytes());

    ProtectionLabels const labels{to_bytes("in"), to_bytes("out")};
    must(client.enable_protection(Bytes(64, 1), labels));
    // The refused second key must not disturb the first, which the reads below still depend on.
    EXPECT_EQ(client.enable_protection(Bytes(64, 2), labels).error().detail(),
              "native transport protection is already enabled");

    // Completes the second response. Decrypted, the four bytes are 05 2a and 86 01, and the latter
    // gives 256 + 1.
    serve(hex("4c"));
    EXPECT_EQ(must(client.read_record()).record, NativeRecord(CommandResponse{5, 42}));
    EXPECT_EQ(must(client.read_record()).record, NativeRecord(CommandResponse{6, 257}));

    inspect::capture_store().clear();
    for (auto const* record : {"421d", "", "450d"})
        must(client.send_bytes(hex(record)));
    // The two records that have content arrive encrypted, while the capture below holds the plain
    // bytes. The record without a header is sent but not captured.
    EXPECT_EQ(testing::read_exactly(*connection.server, 4), hex("2f5e447d"));
    auto const captured = inspect::capture_store().records_since();
    ASSERT_EQ(captured.size(), 2u);
    EXPECT_EQ(std::get<inspect::NativeCapture>(*captured[1].traffic).bytes, hex("450d"));
}

TEST_F(NativeStream, RefusesARecordBeyondTheBufferLimit)
{
    NativeTransport transport(std::move(connection.client));
    Bytes const block(4096);
    CoreResult<> received;
    while (received) {
        // Ends the test if the transport keeps accepting blocks beyond its limit, where the loop
        // would otherwise run on.
        ASSERT_LT(transport.buffered().size(), NativeTransport::buffer_limit + block.size());
        serve(block);
        received = transport.receive(patience);
    }
    EXPECT_TRUE(received.error().detail().starts_with("native record is still incomplete after 1"));
}

} // namespace
} // namespace sc2
