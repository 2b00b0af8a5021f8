#include "core/games/wc3/replies.h"

#include "core/games/wc3/fields.h"
#include "core/safe_text.h"

namespace wc3 {
namespace {

using proto::WireType;

constexpr std::size_t most_public_channels = 1024;

bool is_toon(ByteView message)
{
    return proto::find_varint_field(message, 1) && !proto::find_bytes_field(message, 2).value_or(ByteView()).empty() &&
           proto::find_varint_field(message, 3);
}

} // namespace

CoreResult<> check_get_toons(ByteView body)
{
    return for_each_field(body, [](proto::Field const& field) -> CoreResult<> {
        if (field.type != WireType::Bytes)
            return wire_fault("GetToons returned a non-bytes field");
        if (field.number != 1 || !is_toon(field.bytes))
            return wire_fault("GetToons returned a malformed toon");
        return {};
    });
}

CoreResult<std::vector<SecretBuffer>> read_public_channel_list(ByteView body)
{
    std::vector<SecretBuffer> identifiers;
    bool all_fit = true;
    TRY(for_each_field(body, [&](proto::Field const& field) -> CoreResult<> {
        bool const fits = field.number == 1 && field.type == WireType::Bytes && !field.bytes.empty() &&
                          field.bytes.size() <= longest_text;
        all_fit &= fits;
        if (fits && identifiers.size() < most_public_channels)
            identifiers.push_back(secret_copy(field.bytes));
        return {};
    }));
    if (identifiers.empty() && !all_fit)
        return wire_fault("public channel list is malformed");
    return identifiers;
}

CoreResult<bool> is_receipt(ByteView body)
{
    bool fits = true;
    TRY(for_each_field(body, [&](proto::Field const& field) {
        fits &= field.number == 1 && field.type == WireType::Bytes;
        return CoreResult<>();
    }));
    return fits;
}

} // namespace wc3
