/*
 * Builds records bit by bit and checks what `decode_record` and `decode_record_traced` make of
 * them. The `dispatch` helper reads the routing header first, as the decoders require, and then
 * passes the same reader on. The tests cover the fallback to the schema, the wording of errors on
 * both paths, and the refusal of a type with unknown members.
 */
#include "core/games/sc2/native/dispatch.h"

#include "core/games/sc2/native/records/testing/record_bits.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace sc2 {
namespace {

using testing::RecordBits;

// Each call creates a new reader at bit 0, so one `RecordBits` can be decoded several times and
// the results compared.
template <typename Decode>
auto dispatch(Decode decode, RecordBits const& bits)
{
    auto reader = must(bsn::BitReader::create(bits.written(), bits.size(), 0));
    auto const header = must(native::read_routing_header(reader));
    return decode(NativeProtocol::builtin(), header, reader);
}

TEST(NativeDispatch, RecordWithoutItsOwnTypeIsDecodedAndTracedByTheSchema)
{
    // Slot 0, command 18, and a body of a single set bit. The header takes 11 bits, so the traces
    // below place the body at bits 11 to 12, for the struct as well as for its one member.
    auto const configuration = RecordBits(0, 18).bits(1, 1);
    auto const live = must(dispatch(decode_record, configuration));
    EXPECT_EQ(live.type_id, 1520u);
    EXPECT_EQ(live.record, NativeRecord(Reflected{{BsnStruct{1520, {{-4, "m_useS3Depot", {true}}}}}}));

    auto const traced = must(dispatch(decode_record_traced, configuration));
    EXPECT_EQ(traced.record, live.record);
    EXPECT_EQ(traced.fields, (inspect::FieldTraces{{"value", "type #1520", "struct", 11, 12, 0},
                                                   {"value.m_useS3Depot", "true", "bool", 11, 12, 1}}));
}

TEST(NativeDispatch, LiveDecodingAddsTheRouteToErrorsInTheBody)
{
    // The body has 32 bits and then a 10-bit value, 1021, at which decoding fails. That makes 42
    // bits read, as in "payload bits 0..42".
    auto const overlong_line = RecordBits(5, 11).bits(32, 1).bits(10, 1021);
    EXPECT_EQ(error_text(dispatch(decode_record, overlong_line)),
              "native protocol error: generated native string is too long; native route slot=5 command=11, root "
              "Battlenet::Client::Chat::MessageRecv (#1851), payload bits 0..42");
    // The typed decoder's error comes back without the route on the traced path.
    EXPECT_EQ(dispatch(decode_record_traced, overlong_line).error().detail(), "generated native string is too long");

    // With no body at all, the first missing bit is at position 11, right after the header. This
    // kind of error isn't given the route.
    EXPECT_EQ(error_text(dispatch(decode_record, RecordBits(0, 18))),
              "incomplete frame: need 1 bits at position 11, only 0 remain");
    EXPECT_EQ(error_text(dispatch(decode_record, RecordBits(5, 40))),
              "unsupported native record route slot=5 command=40");
}

TEST(NativeDispatch, RecordWithUnknownMembersIsRefused)
{
    // The 64 zero bits rule out a failure for lack of input. Only the start is compared, because
    // the route is appended to the message.
    EXPECT_THAT(error_text(dispatch(decode_record, RecordBits(12, 12).zeros(64))),
                ::testing::StartsWith("native protocol error: the members of type "
                                      "Battlenet::Client::Party::BeginReadyProcess (#3348) are unknown"));
}

} // namespace
} // namespace sc2
