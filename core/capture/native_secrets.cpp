#include "core/capture/native_secrets.h"

#include "core/capture/bgs_secrets.h"
#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/protocol.h"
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

/// Returns a field's content, which follows its length. The field's `value` is "49 bytes" or, for a string, the text,
/// which may be longer than the content if invalid UTF-8 was replaced.
std::span<std::uint8_t> content_of(FieldTrace const& field, std::span<std::uint8_t> record)
{
    auto const size = field.type_label == "string"
                          ? std::min(field.value.size(), (field.end_bit - field.start_bit) / 8)
                          : strings::parse_integer<std::size_t>(strings::split(field.value, ' ').front()).value();
    return record.first(field.end_bit / 8).last(size);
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
        record[1] &= (1u << header.bit_length() % 8) - 1;
        return;
    }
    for (auto const& field : *fields) {
        if (is_native_secret(header, field.path, field.type_label))
            std::ranges::fill(content_of(field, record), secret_filler);
    }
}

/// In the sign-in, every blob is a secret except a module's id. A web token may also be a string.
bool is_native_secret(sc2::RoutingHeader header, std::string_view path, std::string_view type_label)
{
    if (header.service_slot != sc2::service::authentication)
        return false;
    if (type_label == "blob")
        return !path.ends_with(".m_id");
    bool const is_text = type_label == "string" || type_label == "byte string";
    return is_text && header.route() == sc2::logon_route::web_token;
}

} // namespace inspect
