#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/bsn/wire_form.h"
#include "core/games/sc2/native/custom_layouts.h"
#include "core/games/sc2/native/protocol.h"

#include <algorithm>
#include <bit>

namespace sc2::bsn {
namespace {

using Kind = NativeTypeKind;

template <typename Wanted>
CoreResult<Wanted const*> require(BsnValue const& value, char const* refusal)
{
    if (auto const* found = value.get_if<Wanted>())
        return found;
    return fail(CoreError::BsnWire, refusal);
}

CoreResult<BsnStruct const*> require_struct(BsnValue const& value)
{
    return require<BsnStruct>(value, "BSN struct value must be a struct");
}

class Encoder {
public:
    Encoder(NativeProtocol const& protocol, BitWriter& writer) : protocol_(protocol), writer_(writer) {}

    CoreResult<> encode(TypeId type_id, BsnValue const& value, Reflection reflection)
    {
        TRY(check_nesting(nesting_));
        auto const& type = *TRY(protocol_.metadata().type_by_id(type_id));
        ++nesting_;
        auto outcome = by_layout(type, value, reflection);
        --nesting_;
        return outcome;
    }

private:
    using Type = NativeTypeDescription;

    CoreResult<> by_layout(Type const& type, BsnValue const& value, Reflection reflection)
    {
        TRY(check_members_known(type));
        auto const* layout = protocol_.wire_layouts().find(type.id);
        if (!layout || layout->is_reflection())
            return by_kind(type, value, TRY(reflected_scope(type, layout, reflection)));
        if (layout->codec)
            return fail(CoreError::BsnWire, layout->codec->encode_refusal);
        return laid_out_struct(type, *layout, value);
    }

    CoreResult<> by_kind(Type const& type, BsnValue const& value, Reflection reflection)
    {
        switch (type.kind) {
        case Kind::Array: return array(type, value, reflection);
        case Kind::ByteString:
        case Kind::Blob: return counted_bytes(type, *TRY(require<Bytes>(value, "binary BSN value must be bytes")));
        case Kind::BitArray: return bit_array(type, value);
        case Kind::Bool: return writer_.write_bits(*TRY(require<bool>(value, "bool BSN value must be bool")), 1);
        case Kind::Choice: return choice(type, value, reflection);
        case Kind::Enum:
        case Kind::Integer: return integer(type, value);
        case Kind::FourCc:
            return writer_.write_bits(TRY(require<BsnFourCc>(value, "FourCC BSN value must be FourCc"))->code, 32);
        case Kind::Void: TRY(require<BsnVoid>(value, "void BSN value has the wrong type")); return {};
        case Kind::Optional: return optional(type, value, reflection);
        case Kind::Float32: return float_bits<float, std::uint32_t>(value, "float32 BSN value must be Float32");
        case Kind::Float64: return float_bits<double, std::uint64_t>(value, "float64 BSN value must be Float64");
        case Kind::Struct: return declared_struct(type, value, reflection);
        case Kind::String:
            return counted_bytes(type, as_bytes(*TRY(require<std::string>(value, "string BSN value must be text"))));
        case Kind::Alias: break;
        }
        return encode(TRY(element_type_of(type)), value, reflection);
    }

    CoreResult<> ranged(Type const& type, Int128 number)
    {
        return write_ranged_integer(writer_, TRY(numeric_range_of(type)), number);
    }

    CoreResult<> integer(Type const& type, BsnValue const& value)
    {
        auto const number = *TRY(require<Int128>(value, "integer BSN value must be integer"));
        if (type.kind == Kind::Enum && !type.member_valued(number))
            return fail(CoreError::BsnWire, "enum value {} is not declared by type {}", number, type.id);
        return ranged(type, number);
    }

    template <typename Float, typename Pattern>
    CoreResult<> float_bits(BsnValue const& value, char const* refusal)
    {
        return writer_.write_bits(std::bit_cast<Pattern>(*TRY(require<Float>(value, refusal))), 8 * sizeof(Pattern));
    }

    CoreResult<> counted_bytes(Type const& type, ByteView bytes)
    {
        TRY(ranged(type, bytes.size()));
        writer_.write_byte_aligned(bytes);
        return {};
    }

    CoreResult<> bit_array(Type const& type, BsnValue const& value)
    {
        auto const& bits = *TRY(require<BsnBitArray>(value, "bit-array BSN value must be a bit array"));
        if (bits.bit_count > 8 * bits.data.size())
            return fail(CoreError::BsnWire, "bit-array length is outside its supplied buffer");
        TRY(ranged(type, bits.bit_count));
        return writer_.write_bit_slice(bits.data, bits.bit_count);
    }

    CoreResult<> array(Type const& type, BsnValue const& value, Reflection reflection)
    {
        auto const& elements = *TRY(require<BsnArray>(value, "array BSN value must be an array"));
        TRY(ranged(type, elements.size()));
        auto const element_type = TRY(element_type_of(type));
        for (auto const& element : elements)
            TRY(encode(element_type, element, reflection));
        return {};
    }

    CoreResult<> choice(Type const& type, BsnValue const& value, Reflection reflection)
    {
        auto const& chosen = *TRY(require<BsnChoice>(value, "choice BSN value must be a choice"));
        auto const* member = type.member_valued(chosen.index);
        if (!member)
            return fail(CoreError::BsnWire, "choice index {} is not declared by type {}", chosen.index, type.id);
        TRY(ranged(type, chosen.index));
        return encode(member->type, *chosen.value, reflection);
    }

    CoreResult<> optional(Type const& type, BsnValue const& value, Reflection reflection)
    {
        auto const& content = TRY(require<BsnOptional>(value, "optional BSN value must be optional"))->value;
        TRY(writer_.write_bits(content ? 1 : 0, 1));
        if (!content)
            return {};
        return encode(TRY(element_type_of(type)), *content, reflection);
    }

    CoreResult<> declared_struct(Type const& type, BsnValue const& value, Reflection reflection)
    {
        auto const& structure = *TRY(require_struct(value));
        for (auto const& member : type.members)
            TRY(struct_member(structure, member, reflection));
        return {};
    }

    CoreResult<> laid_out_struct(Type const& type, WireLayout const& layout, BsnValue const& value)
    {
        auto const& structure = *TRY(require_struct(value));
        Filler filler(static_cast<std::uint32_t>(type.members.size()));
        for (auto const& [position, filler_before] : layout.fields) {
            TRY(filler.write(writer_, filler_before));
            TRY(struct_member(structure, type.members[position], Reflection::Refused));
        }
        return {};
    }

    /// If two fields have the member's index, the later one is sent.
    CoreResult<> struct_member(BsnStruct const& structure, NativeMember const& member, Reflection reflection)
    {
        auto const& fields = structure.fields;
        auto const given = std::ranges::find(fields.rbegin(), fields.rend(), member.value, &BsnField::index);
        if (given != fields.rend())
            return encode(member.type, given->value, reflection);
        return encode(member.type, TRY(default_value(protocol_, member.type)), reflection);
    }

    NativeProtocol const& protocol_;
    BitWriter& writer_;
    unsigned nesting_ = 0;
};

} // namespace

CoreResult<> encode(NativeProtocol const& protocol, BitWriter& writer, TypeId type_id, BsnValue const& value,
                    Reflection reflection)
{
    return Encoder(protocol, writer).encode(type_id, value, reflection);
}

CoreResult<BsnValue> default_value(NativeProtocol const& protocol, TypeId type_id)
{
    auto const& type = *TRY(protocol.metadata().resolved_type(type_id));
    if (type.kind == Kind::Void)
        return BsnValue{};
    if (type.kind == Kind::Optional)
        return BsnValue{BsnOptional{}};
    if (type.kind == Kind::Struct && type.members.empty())
        return BsnValue{BsnStruct{type.id}};
    return fail(CoreError::BsnWire, "required BSN field of type {} is missing", type.id);
}

CoreResult<> Filler::write(BitWriter& writer, std::uint64_t width)
{
    if (width == 0)
        return {};

    auto const whole_bytes = writer.bytes().first(writer.position() / 8);
    auto const last = [&](std::size_t count) { return read_little_endian<std::uint32_t>(whole_bytes.last(count)); };
    switch (whole_bytes.size()) {
    case 0: state_ = ~state_; break;
    case 1: state_ += last(1); break;
    case 2:
    case 3: state_ += last(2); break;
    default: state_ += last(2) + last(4); break;
    }
    state_ = std::rotl(state_, 8);
    return writer.write_bits(width < 32 ? state_ & ((1u << width) - 1) : state_, width);
}

} // namespace sc2::bsn
