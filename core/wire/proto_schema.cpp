#include "core/wire/proto_schema.h"

#include "system/unicode.h"

#include <algorithm>
#include <limits>

namespace proto::detail {
namespace {

// Groups are obsolete and no field of ours is one, but a peer may send one to be skipped.
constexpr WireType start_group{3};
constexpr WireType end_group{4};

tl::unexpected<DecodeFault> fault(std::string description)
{
    return fail(DecodeFault{std::move(description), {}});
}

/// Reads a key and its value separately, so that an error in the value can name the field.
class Cursor {
public:
    explicit Cursor(ByteView bytes) : rest_(bytes) {}

    bool at_end() const { return rest_.empty(); }

    Decoded<Field> key()
    {
        auto const key = TRY(varint());
        if (key > std::numeric_limits<std::uint32_t>::max())
            return fault(fmt::format("key {} is out of range", key));
        Field const field{.number = static_cast<std::uint32_t>(key >> 3), .type = static_cast<WireType>(key & 7)};
        if (field.type > WireType::Fixed32)
            return fault(fmt::format("unknown wire type {}", key & 7));
        if (field.number == 0)
            return fault("field number 0");
        return field;
    }

    Decoded<Field> value_of(Field field)
    {
        switch (field.type) {
        case WireType::Varint: field.value = TRY(varint()); break;
        case WireType::Fixed64: field.value = read_little_endian<std::uint64_t>(TRY(take(8))); break;
        case WireType::Fixed32: field.value = read_little_endian<std::uint32_t>(TRY(take(4))); break;
        case WireType::Bytes: {
            auto const length = TRY(varint());
            field.bytes = TRY(take(length));
        }
        }
        return field;
    }

    Decoded<> skip(Field const& field, int levels)
    {
        if (field.type == end_group)
            return fault("end of a group that never began");
        if (field.type == start_group)
            return skip_group(field.number, levels - 1);
        TRY(value_of(field));
        return {};
    }

private:
    Decoded<> skip_group(std::uint32_t number, int levels)
    {
        if (levels < 0)
            return fault("nested too deeply");
        while (true) {
            auto const inner = TRY(key());
            if (inner.type == end_group && inner.number == number)
                return {};
            TRY(skip(inner, levels));
        }
    }

    Decoded<std::uint64_t> varint()
    {
        FieldReader reader(rest_);
        auto const value = reader.read_varint();
        if (!value)
            return fault(value.error().detail());
        rest_ = rest_.subspan(reader.offset());
        return *value;
    }

    Decoded<ByteView> take(std::uint64_t count)
    {
        if (count > rest_.size())
            return fault("value runs past the end of its message");
        auto const taken = rest_.first(count);
        rest_ = rest_.subspan(count);
        return taken;
    }

    ByteView rest_;
};

Decoded<> merge_packed(FieldSchema const& schema, void* message, ByteView run, Allowance allowance)
{
    for (Cursor cursor(run); !cursor.at_end();) {
        auto const value = TRY(cursor.value_of({.type = schema.type}));
        TRY(schema.merge(message, value, allowance));
    }
    return {};
}

Decoded<> merge_field(FieldSchema const& schema, void* message, Field const& key, Cursor& cursor, Allowance allowance)
{
    bool const packed = schema.repeated && key.type == WireType::Bytes && schema.type != WireType::Bytes;
    if (key.type != schema.type && !packed)
        return fault(fmt::format("wire type {} in the place of {}", int(key.type), int(schema.type)));
    auto const field = TRY(cursor.value_of(key));
    return packed ? merge_packed(schema, message, field.bytes, allowance) : schema.merge(message, field, allowance);
}

} // namespace

Decoded<> merge_message(Schema const& schema, void* message, ByteView bytes, Allowance allowance)
{
    for (Cursor cursor(bytes); !cursor.at_end();) {
        auto const key = TRY(cursor.key());
        auto const known = std::ranges::find(schema.fields, key.number, &FieldSchema::number);
        if (known == schema.fields.end()) {
            TRY(cursor.skip(key, allowance.levels));
        } else if (auto merged = merge_field(*known, message, key, cursor, allowance); !merged) {
            merged.error().stack.push_back({schema.name, known->name});
            return merged;
        }
    }
    return {};
}

Decoded<> take_room(std::size_t element_size, Allowance allowance)
{
    if (allowance.list_size < element_size)
        return fault("lists are too long");
    allowance.list_size -= element_size;
    return {};
}

void write_message(SecretBuffer& out, Schema const& schema, void const* message)
{
    for (auto const& field : schema.fields)
        field.write(out, field.number, message);
}

Decoded<> merge_text(std::string& text, ByteView bytes)
{
    if (!unicode::is_valid(as_text(bytes)))
        return fault("text is not UTF-8");
    text = as_text(bytes);
    return {};
}

} // namespace proto::detail
