// Speed of decoding a native chat record, against the same content in Google's protobuf library.
#include "bench/measure.h"
#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/metadata/schema.h"
#include "core/games/sc2/native/dispatch.h"

#include <chat_line.pb.h>

namespace {

using namespace sc2;

constexpr int lines_per_round = 500'000;
constexpr Route message_received{service::chat, 11};

ChatMessage const line{3, 0x1234'5678, "The quick brown fox jumps over the lazy dog, twice each day."};

template <typename T>
T sure(CoreResult<T> result)
{
    // An error ends the program, so no figure is ever printed for a decode or a load that failed
    // in here.
    if (!result)
        panic(result.error().to_string());
    return *std::move(result);
}

/// Nanoseconds for one call.
template <typename Decode>
bench::Side side(Decode decode)
{
    // Keeps its own copy of `decode`, but what that captured by reference must outlive the side.
    // 0.05 s for the 500,000 calls gives 100 ns.
    return [decode] {
        auto const seconds = bench::processor_time([&] {
            for (int i = 0; i < lines_per_round; ++i)
                decode();
        });
        return 1e9 * seconds / lines_per_round;
    };
}

CoreResult<DecodedRecord> decode_typed(NativeProtocol const& protocol, ByteView record)
{
    bsn::BitReader reader(record);
    // Reading the header moves the reader on to the payload, so decode_record() has to get this
    // same reader, and only after the header.
    auto const header = native::read_routing_header(reader);
    if (!header)
        return fail(header.error());
    return decode_record(protocol, *header, reader);
}

CoreResult<BsnValue> decode_by_schema(NativeProtocol const& protocol, ByteView record)
{
    bsn::BitReader reader(record);
    auto const header = TRY(native::read_routing_header(reader));
    // The type is looked up by route in each call, so the lookup is part of the measured cost. The
    // result is a generic value, where decode_typed() gives a NativeRecord.
    auto const type = TRY(protocol.record_type_for_route(*header.route()));
    return bsn::decode_value(protocol, reader, type, bsn::Reflection::Allowed);
}

std::string protobuf_form(ChatMessage const& message)
{
    ChatLine chat_line;
    chat_line.set_member_handle(message.member_handle);
    chat_line.set_body(message.body);
    chat_line.set_channel_index(message.channel_index);
    return chat_line.SerializeAsString();
}

void print_load_time()
{
    bench::Samples loads;
    // Each round loads the schema anew and also drops it within the timed lambda, so freeing it is
    // included.
    for (int i = 0; i < 21; ++i)
        loads.values.push_back(1e3 * bench::processor_time([] { sure(NativeProtocol::load(builtin_schema_text())); }));
    loads.print("loading the schema", "ms");
}

} // namespace

int main()
{
    auto const& protocol = NativeProtocol::builtin();
    auto const record = sure(protocol.encode_struct(
        message_received, sure(protocol.record_type_for_route(message_received)),
        {{"m_memberHandle", line.member_handle}, {"m_body", line.body}, {"m_channelIndex", line.channel_index}}));
    auto const message = protobuf_form(line);

    // Checked before any timing, so that the speeds aren't those of decoders that stop early with
    // an error. The typed record must equal the original line, while the other two only have to
    // succeed.
    if (sure(decode_typed(protocol, record)).record != NativeRecord(line) || !ChatLine().ParseFromString(message))
        panic("the line doesn't read back");
    sure(decode_by_schema(protocol, record));

    auto const protobuf = side([&] {
        // A new object for each line, so that its allocation and destruction count, as they do for
        // the results of the other decoders.
        ChatLine parsed;
        bench::keep(parsed.ParseFromString(message));
        bench::keep(parsed);
    });
    auto const typed = bench::compare(side([&] { bench::keep(decode_typed(protocol, record)); }), protobuf);
    // The protobuf side runs again here, so that both decoders are compared with a baseline
    // measured in alternation with them. Only the baseline of the first comparison is printed.
    auto const by_schema = bench::compare(side([&] { bench::keep(decode_by_schema(protocol, record)); }), protobuf);

    print_load_time();
    typed.baseline.print("protobuf", "ns a line");
    typed.ours.print("typed", "ns a line");
    by_schema.ours.print("by the schema", "ns a line");
    // The ratio is one of times, so its inverse is one of speeds: half of protobuf's time prints
    // as 2.00. This figure has no goal, unlike the one for typed decoding.
    fmt::print("speed of decoding by the schema / protobuf: {:.2f}\n", 1 / by_schema.ratio.median());
    return bench::Verdict().at_least("speed of typed decoding / protobuf", 1 / typed.ratio.median(), 1.5).conclude();
}
