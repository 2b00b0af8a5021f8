#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/protocol.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace sc2::bsn {
namespace {

using Kind = NativeTypeKind;

/// Generates random values for the types of a schema, often at the limits of their ranges.
class ValueGenerator {
public:
    explicit ValueGenerator(NativeProtocol const& protocol) : protocol_(protocol) {}

    /// False for types with unknown members, types with a custom codec, and types that contain such a type.
    bool can_be_written(TypeId id) const
    {
        auto const& type = type_of(id);
        auto const* layout = protocol_.wire_layouts().find(type.id);
        if (type.members_unknown || (layout && layout->codec))
            return false;
        if (type.element_type)
            return can_be_written(*type.element_type);
        return type.kind == Kind::Enum ||
               std::ranges::all_of(type.members, [&](auto const& member) { return can_be_written(member.type); });
    }

    BsnValue value_of(TypeId id)
    {
        auto const& type = type_of(id);
        switch (type.kind) {
        case Kind::Array: return {elements_of(type)};
        case Kind::ByteString:
        case Kind::Blob: return {noise(length_in(*type.range))};
        case Kind::BitArray: return {bits_in(*type.range)};
        case Kind::Bool: return {toss()};
        case Kind::Choice: return alternative_of(type);
        case Kind::Enum: return {member_of(type).value};
        case Kind::FourCc: return {BsnFourCc{read_big_endian<std::uint32_t>(noise(4))}};
        case Kind::Integer: return {number_in(type.range->minimum, type.range->maximum)};
        case Kind::Optional: return toss() ? make_optional(value_of(*type.element_type)) : BsnValue{BsnOptional{}};
        case Kind::Float32: return {random_.below(1000) / -8.0f};
        case Kind::Float64: return {random_.below(1000) / 7.0};
        case Kind::Struct: return {fields_of(type)};
        case Kind::String: return {text_in(*type.range)};
        case Kind::Void:
        case Kind::Alias: break;
        }
        return {};
    }

private:
    NativeTypeDescription const& type_of(TypeId id) const { return *must(protocol_.metadata().resolved_type(id)); }
    NativeMember const& member_of(NativeTypeDescription const& type)
    {
        return type.members[random_.below(type.members.size())];
    }
    bool toss() { return random_.below(2) == 0; }

    Int128 number_in(Int128 minimum, Int128 maximum)
    {
        if (toss())
            return toss() ? minimum : maximum;
        return minimum + read_big_endian<std::uint64_t>(noise(8)) % (maximum - minimum + 1);
    }

    std::size_t length_in(BsnRange const& range, Int128 most_beyond_minimum = 400)
    {
        return number_in(range.minimum, std::min(range.maximum, range.minimum + most_beyond_minimum));
    }

    Bytes noise(std::size_t length)
    {
        Bytes bytes(length);
        random_.fill(bytes);
        return bytes;
    }

    BsnBitArray bits_in(BsnRange const& range)
    {
        auto const count = length_in(range);
        auto const bytes = noise(bytes_for_bits(count));
        return {must(BitReader(bytes).read_bit_vector(count)), count};
    }

    std::string text_in(BsnRange const& range)
    {
        auto const* character = toss() ? "x" : "\U0001F680";
        std::string text;
        for (auto count = length_in(range); count > 0; --count)
            text += character;
        return text;
    }

    BsnArray elements_of(NativeTypeDescription const& type)
    {
        BsnArray elements(length_in(*type.range, 3));
        std::ranges::generate(elements, [&] { return value_of(*type.element_type); });
        return elements;
    }

    BsnValue alternative_of(NativeTypeDescription const& type)
    {
        auto const& member = member_of(type);
        return make_choice(member.value, value_of(member.type));
    }

    BsnStruct fields_of(NativeTypeDescription const& type)
    {
        BsnStruct structure{type.id};
        for (auto const& member : type.members)
            structure.fields.push_back({member.value, member.name, value_of(member.type)});
        return structure;
    }

    NativeProtocol const& protocol_;
    SeededRandom random_;
};

void expect_round_trip(NativeProtocol const& protocol, TypeId type, BsnValue const& value, std::uint64_t offset)
{
    BitWriter writer;
    must(writer.write_bits(0, offset));
    ASSERT_EQ(error_text(encode(protocol, writer, type, value, Reflection::Allowed)), "(no error)");

    auto live = must(BitReader::create(writer.bytes(), writer.position(), offset));
    auto traced = live;
    EXPECT_TRUE(must(decode_value(protocol, live, type, Reflection::Allowed)) == value);
    EXPECT_TRUE(must(decode_field_traced(protocol, traced, type, "value", 0)).value == value);
    EXPECT_EQ(live.remaining(), 0u);
    EXPECT_EQ(traced.remaining(), 0u);
}

TEST(BsnRoundTrip, EveryEncodableSchemaTypeDecodesToTheSameValue)
{
    auto const& protocol = NativeProtocol::builtin();
    ValueGenerator generator(protocol);
    ASSERT_TRUE(generator.can_be_written(protocol.types().message_frame));

    for (auto const& type : protocol.metadata().types()) {
        if (!generator.can_be_written(type.id))
            continue;
        SCOPED_TRACE(fmt::format("{} (#{})", type.display_name(), type.id));
        for (std::uint64_t offset = 0; offset < 16; ++offset)
            expect_round_trip(protocol, type.id, generator.value_of(type.id), offset);
    }
}

} // namespace
} // namespace sc2::bsn
