/*
 * Builds example chat join records without a connection. Hand-written fields are encoded into the
 * bits of a notification, which then go through `inspect_traffic`, so the examples show what the
 * decoder really makes of such bits. A sample that can't be encoded or decoded is treated as a
 * programming error and panics.
 */
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/wire/forms.h"
#include "core/inspect/inspect.h"

namespace inspect {
namespace {

struct SampleJoin {
    std::string_view channel_name;
    std::uint32_t member;
    std::uint8_t channel_index;
    std::uint32_t token;
};

constexpr SampleJoin sample_joins[] = {
    {"General", 0x1020'3040, 2, 0x1122'3344},
    {"Arcade", 0x5060'7080, 3, 0x5566'7788},
    {"Co-op", 0x90A0'B0C0, 4, 0x99AA'BBCC},
};

constexpr sc2::Route join_notify{sc2::service::chat, 27};

// `width` counts bits, and the value has to fit into them: a channel index of 3 bits goes up to 7.
struct Bits {
    std::uint64_t value;
    std::uint64_t width;
};

CoreResult<NativeCapture> capture_of(SampleJoin const& join)
{
    // Order and widths must match what the decoder reads. The bits carry no field names, so one
    // wrong width would shift all that follows. The list stops at the name's length because the
    // name itself is written as whole bytes.
    Bits const before_the_name[] = {
        {0, 1}, // no failure
        {join.member, 32},
        {join.channel_index, 3},
        {0x1111'1111, 32}, // channel id
        {0x2222'2222, 32}, // owner
        {1, 4},            // channel type
        {1, 1},            // has a name
        {0, 16},           // region
        {0, 29},           // namespace
        {0, 2},            // the name is spelled out
        {join.channel_name.size(), sc2::layout::literal_channel_name.length_bits},
    };
    Bits const after_the_name[] = {
        {0, 1}, // no configuration
        {0, 1}, // reserved
        {1, 1}, // has a token
        {join.token, 32},
    };

    auto writer = TRY(sc2::native::write_routing_header(join_notify));
    for (auto const [value, width] : before_the_name)
        TRY(writer.write_bits(value, width));
    writer.write_byte_aligned(as_bytes(join.channel_name));
    for (auto const [value, width] : after_the_name)
        TRY(writer.write_bits(value, width));
    // The position is the length in bits, which can be less than eight times the number of bytes.
    return NativeCapture{to_bytes(writer.bytes()), sc2::RoutingHeader::of(join_notify), writer.position()};
}

} // namespace

std::vector<InspectedRecord> sample_records(Clock const& clock)
{
    std::vector<InspectedRecord> records;
    for (auto const& join : sample_joins) {
        // Failing to encode and failing to decode both leave `record` empty, so one check covers
        // them.
        auto const capture = capture_of(join);
        auto record = capture ? inspect_traffic({.traffic = std::make_shared<CapturedTraffic const>(*capture),
                                                 .captured_at_ms = unix_milliseconds(clock.wall())},
                                                sc2::NativeProtocol::builtin())
                              : std::nullopt;
        if (!record)
            panic("the protocol viewer fixture must decode with the bundled schema");
        records.push_back(*std::move(record));
    }
    return records;
}

} // namespace inspect
