/*
 * Overwrites the secret bytes of an authentication record in place, so that its length and routing
 * header stay as they were. The record is decoded into field traces, and the trace of each secret
 * blob tells which bytes to fill. If decoding fails, the whole payload is blanked, since nothing
 * tells where the secrets are.
 */
#include "core/inspect/native_secrets.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/protocol.h"
#include "core/inspect/bgs_secrets.h"
#include "system/strings.h"

#include <algorithm>

namespace inspect {
namespace {

CoreResult<FieldTraces> fields_of(sc2::NativeProtocol const& protocol, Direction direction, sc2::RoutingHeader header,
                                  ByteView record)
{
    auto const type = TRY(direction == Direction::Incoming ? protocol.record_type_for_route(*header.route())
                                                           : protocol.request_type_for_route(*header.route()));
    auto reader = TRY(sc2::bsn::BitReader::create(record, std::nullopt, header.bit_length()));
    return TRY(sc2::bsn::decode_value_traced(protocol, reader, type)).traces;
}

/// In the sign-in, every blob is a secret but the ids of the modules.
bool is_secret(FieldTrace const& field)
{
    return field.type_label == "blob" && !field.path.ends_with(".m_id");
}

/// A blob reads "49 bytes", and ends with them.
std::span<std::uint8_t> content_of(FieldTrace const& blob, std::span<std::uint8_t> record)
{
    auto const size = strings::parse_integer<std::size_t>(strings::split(blob.value, ' ').front());
    // With "49 bytes" and an end at bit 440, the first 55 bytes are taken and the last 49 of them
    // returned, which are bytes 6 to 54.
    return record.first(blob.end_bit / 8).last(size.value());
}

} // namespace

void blank_native_secrets(sc2::NativeProtocol const& protocol, Direction direction, sc2::RoutingHeader header,
                          std::span<std::uint8_t> record)
{
    if (header.service_slot != sc2::service::authentication)
        return;

    auto const fields = fields_of(protocol, direction, header, record);
    if (!fields) {
        std::ranges::fill(record.subspan(sc2::RoutingHeader::byte_length), secret_filler);
        // Byte 1 is shared: with a header of 11 bits the mask is 7, which keeps the header's last
        // three bits and clears the payload's first five.
        record[1] &= (1u << header.bit_length() % 8) - 1;
        return;
    }
    for (auto const& field : *fields) {
        if (is_secret(field))
            std::ranges::fill(content_of(field, record), secret_filler);
    }
}

} // namespace inspect
