#include "core/wire/protobuf.h"

#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>
#include <limits>

namespace proto {
namespace {

constexpr int longest_varint = 10;

std::optional<Field> find_field(ByteView message, std::uint32_t number, WireType type)
{
    FieldReader reader(message);
    while (auto const field = reader.next_field().value_or(std::nullopt))
        if (field->number == number)
            return field->type == type ? field : std::nullopt;
    return std::nullopt;
}

bool is_printable(std::string_view text)
{
    return unicode::is_valid(text) && std::ranges::none_of(unicode::characters(text), unicode::is_control);
}

std::string describe_value(Field const& field)
{
    switch (field.type) {
    case WireType::Varint: return fmt::format("varint {}", field.value);
    case WireType::Fixed64: return fmt::format("fixed64 {}", field.value);
    case WireType::Fixed32: return fmt::format("fixed32 {}", field.value);
    case WireType::Bytes: break;
    }
    if (is_printable(as_text(field.bytes)))
        return "text " + strings::quoted(as_text(field.bytes));
    return fmt::format("{} bytes", field.bytes.size());
}

} // namespace

CoreResult<std::uint64_t> FieldReader::read_varint()
{
    std::uint64_t value = 0;
    for (int count = 1; count <= longest_varint; ++count) {
        if (offset_ >= message_.size())
            return fail(CoreError::ClassicWire, "truncated varint");
        auto const byte = message_[offset_++];
        value |= std::uint64_t{byte & 0x7fu} << 7 * (count - 1);
        if (byte & 0x80)
            continue;
        if (count == longest_varint && byte > 1)
            return fail(CoreError::ClassicWire, "varint exceeds 64 bits");
        return value;
    }
    return fail(CoreError::ClassicWire, "varint exceeds ten bytes");
}

CoreResult<std::optional<Field>> FieldReader::next_field()
{
    if (finished_ || offset_ == message_.size())
        return std::optional<Field>();
    auto field = read_field();
    finished_ = !field;
    return std::optional(TRY(field));
}

CoreResult<Field> FieldReader::read_field()
{
    auto const key_offset = offset_;
    auto const key = TRY(read_varint());
    if (key >> 3 > std::numeric_limits<std::uint32_t>::max())
        return fail(CoreError::ClassicWire, "field number at offset {} exceeds u32", key_offset);

    Field field{.number = static_cast<std::uint32_t>(key >> 3), .type = static_cast<WireType>(key & 7)};
    if (field.number == 0)
        return fail(CoreError::ClassicWire, "field zero at offset {}", key_offset);

    switch (field.type) {
    case WireType::Varint: field.value = TRY(read_varint()); return field;
    case WireType::Fixed64:
    case WireType::Fixed32: {
        auto const bytes = take(field.type == WireType::Fixed64 ? 8 : 4);
        if (!bytes)
            return fail(CoreError::ClassicWire, "truncated fixed field {}", field.number);
        field.value = read_little_endian<std::uint64_t>(*bytes);
        return field;
    }
    case WireType::Bytes: {
        auto const length = TRY(read_varint());
        auto const bytes = take(length);
        if (!bytes)
            return fail(CoreError::ClassicWire, "truncated bytes field {}", field.number);
        field.bytes = *bytes;
        return field;
    }
    }
    return fail(CoreError::ClassicWire, "unsupported wire type {} for field {} at offset {}", key & 7, field.number,
                key_offset);
}

std::optional<ByteView> FieldReader::take(std::uint64_t count)
{
    if (count > message_.size() - offset_)
        return std::nullopt;
    offset_ += count;
    return message_.subspan(offset_ - count, count);
}

std::optional<ByteView> find_bytes_field(ByteView message, std::uint32_t number)
{
    auto const field = find_field(message, number, WireType::Bytes);
    return field ? std::optional(field->bytes) : std::nullopt;
}

std::optional<std::uint64_t> find_varint_field(ByteView message, std::uint32_t number)
{
    auto const field = find_field(message, number, WireType::Varint);
    return field ? std::optional(field->value) : std::nullopt;
}

std::vector<std::string> describe_fields(ByteView message)
{
    std::vector<std::string> texts;
    FieldReader reader(message);
    auto field = reader.next_field();
    for (; field && *field; field = reader.next_field())
        texts.push_back(fmt::format("{}={}", (*field)->number, describe_value(**field)));
    if (!field)
        texts.emplace_back("<malformed>");
    return texts;
}

} // namespace proto
