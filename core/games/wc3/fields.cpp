#include "core/games/wc3/fields.h"

#include "core/games/wc3/game.h"
#include "core/safe_text.h"

namespace wc3 {
tl::unexpected<CoreError> wire_fault(std::string_view text)
{
    return fail(game.wire_error(text));
}

CoreResult<ByteView> need_bytes(ByteView message, std::uint32_t number, std::string_view complaint)
{
    if (auto const bytes = proto::find_bytes_field(message, number))
        return *bytes;
    return wire_fault(complaint);
}

CoreResult<std::uint64_t> need_varint(ByteView message, std::uint32_t number, std::string_view complaint)
{
    if (auto const value = proto::find_varint_field(message, number))
        return *value;
    return wire_fault(complaint);
}

CoreResult<> for_each_field(ByteView message, std::function<CoreResult<>(proto::Field const&)> const& visit)
{
    proto::FieldReader reader(message);
    while (true) {
        auto const field = TRY(reader.next_field());
        if (!field)
            return {};
        TRY(visit(*field));
    }
}

CoreResult<> for_each_item(ByteView message, std::uint32_t number, std::string_view complaint,
                           std::function<CoreResult<>(ByteView item)> const& take)
{
    CoreResult<> outcome;
    auto const walked = for_each_field(message, [&](proto::Field const& field) -> CoreResult<> {
        if (field.number != number)
            return {};
        auto taken = field.type == proto::WireType::Bytes ? take(field.bytes) : wire_fault(complaint);
        if (outcome)
            outcome = std::move(taken);
        return {};
    });
    return outcome ? walked : outcome;
}

CoreResult<std::string> read_classic_text(ByteView bytes, std::string_view label)
{
    if (bytes.empty())
        return wire_fault(fmt::format("{} is empty", label));
    auto text = safe_text(as_text(bytes));
    return text.empty() ? "\uFFFD" : text;
}

std::string read_optional_classic_text(ByteView message, std::uint32_t number)
{
    return safe_text(as_text(proto::find_bytes_field(message, number).value_or(ByteView())));
}

CoreResult<bool> read_online_flag(ByteView message, std::uint32_t number)
{
    auto const value = proto::find_varint_field(message, number).value_or(0);
    if (value > 1)
        return wire_fault("OnlineStatusV3 contains a non-boolean value");
    return value == 1;
}

CoreResult<> expect_empty_body(ByteView body, std::string_view method_name)
{
    if (!body.empty())
        return wire_fault(fmt::format("{} returned an unexpected body", method_name));
    return {};
}

} // namespace wc3
