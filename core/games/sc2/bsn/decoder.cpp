/*
 * Turns the bits of a record into a BsnValue by walking the schema type recursively.
 * `Decoder::decode` is the single entry for each value: it checks the depth, lets `by_layout`
 * choose between declared order, a wire layout and a custom codec, and wraps errors with the type
 * and bit range. The Place parameter carries the position within the record; `Traced` records a
 * trace entry for each value, while `Untraced` is empty, so both modes share one decoding path.
 * The nested values share one BitReader, so the order of the calls is the wire order. The public
 * functions at the end create the decoder and put new traces in order.
 */
#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/bsn/wire_form.h"
#include "core/games/sc2/native/custom_layouts.h"
#include "core/games/sc2/native/protocol.h"
#include "core/games/sc2/native/records/error_codes.h"
#include "system/unicode.h"

#include <algorithm>
#include <array>
#include <bit>
#include <limits>

namespace sc2::bsn {
namespace {

using Kind = NativeTypeKind;

// An alias with this name gets its number explained in traces; the decoded value stays a plain
// integer.
constexpr std::string_view error_code_type = "Battlenet::Error::Code";

/// Trace labels in the order of `NativeTypeKind`. `Alias` has none, because only an alias's target is traced.
constexpr std::array<std::string_view, 15> type_labels{
    "array",   "byte string", "bit array", "blob",    "bool",    "choice", "enum",   "fourcc",
    "integer", "void",        "optional",  "float32", "float64", "struct", "string",
};

/// The place of a value in a live decode, which keeps no traces.
struct Untraced {
    static constexpr bool is_traced = false;

    // The steps ignore their arguments, so a live decode builds no path strings while the decoder
    // calls the same methods in both modes.
    Untraced member(NativeMember const&) const { return {}; }
    Untraced element(std::uint64_t) const { return {}; }
    Untraced variant(Int128) const { return {}; }
    Untraced content() const { return {}; }
};

/// The place of a value in a traced decode.
struct Traced {
    static constexpr bool is_traced = true;

    // Not owned: the list belongs to the caller and must outlive each place derived from this one.
    inspect::FieldTraces* traces;
    // The whole path from the root, so an entry can be read without its parent: "value" becomes
    // "value.m_list" and then "value.m_list[0]".
    std::string label;
    std::uint64_t depth;

    Traced member(NativeMember const& member) const { return below("." + member.display_name()); }
    Traced element(std::uint64_t index) const { return below(fmt::format("[{}]", index)); }
    Traced variant(Int128 tag) const { return below(fmt::format(".variant[{}]", tag)); }
    Traced content() const { return below(".value"); }
    Traced below(std::string const& step) const { return {traces, label + step, depth + 1}; }

    void add(std::string value, std::string_view type_label, std::uint64_t start, std::uint64_t end) const
    {
        traces->push_back({label, std::move(value), type_label, start, end, depth});
    }
};

// Optionals and structs get a short summary because their contents have entries of their own.
std::string trace_text(NativeTypeDescription const& type, BsnValue const& value)
{
    if (auto const* optional = value.get_if<BsnOptional>())
        return optional->value ? "present" : "none";
    return type.kind == Kind::Struct ? fmt::format("type #{}", type.id) : value_text(value);
}

void explain_error_code(inspect::FieldTrace& trace, BsnValue const& value)
{
    auto const* code = value.get_if<Int128>();
    // Checked before the cast: 65536 would otherwise become 0 and be explained as a different
    // code. A value outside the range keeps its plain integer entry.
    if (!code || *code < 0 || *code > std::numeric_limits<std::uint16_t>::max())
        return;
    trace.type_label = "Battle.net error";
    trace.value = battlenet_error_text(static_cast<std::uint16_t>(*code));
}

/// Adds the place to `BsnWire` errors only: an incomplete record must still be recognised as such.
template <typename... Arguments>
[[gnu::cold]] tl::unexpected<CoreError> fail_within(CoreError error, fmt::format_string<Arguments...> place,
                                                    Arguments&&... arguments)
{
    if (!error.is(CoreError::BsnWire))
        return fail(std::move(error));
    // Each enclosing level appends its own place, so the message starts with the cause and goes
    // from the innermost type outward.
    return fail(CoreError::BsnWire, error.detail() + "; " + fmt::format(place, std::forward<Arguments>(arguments)...));
}

template <typename Place>
class Decoder {
public:
    // `nesting` is non-zero only when a traced decoder hands over in mid-record, so that the depth
    // limit continues to count from the root.
    Decoder(NativeProtocol const& protocol, BitReader& reader, unsigned nesting = 0)
        : protocol_(protocol), reader_(reader), nesting_(nesting)
    {}

    CoreResult<BsnValue> decode(TypeId type_id, Reflection reflection, Place const& place)
    {
        if constexpr (Place::is_traced) {
            // Once the list is full, the rest of this value is decoded without traces, on the same
            // reader. The value is still complete and the reader still ends up behind it; only the
            // trace is cut short.
            if (inspect::are_enough(*place.traces))
                return Decoder<Untraced>(protocol_, reader_, nesting_).decode(type_id, reflection, {});
        }
        // Has to come before any recursion, since a type can contain itself. Aliases pass through
        // here too and count as a level.
        TRY(check_nesting(nesting_));
        auto const start = reader_.position();
        auto const& type = *TRY(protocol_.metadata().type_by_id(type_id));

        ++nesting_;
        // The result is kept rather than unwrapped with TRY, so that the counter is restored on
        // failure as well and the error can be given its place.
        auto value = by_layout(type, reflection, place);
        --nesting_;
        if (!value)
            return fail_within(std::move(value).error(), "type {} (#{}, {}), bits {}..{}", type.display_name(), type.id,
                               kind_name(type.kind), start, reader_.position());

        if constexpr (Place::is_traced) {
            // Added after the parts, because the end position is known only now. Parents therefore
            // follow their children until the list is sorted.
            if (type.kind != Kind::Alias)
                place.add(trace_text(type, *value), type_labels[static_cast<std::size_t>(type.kind)], start,
                          reader_.position());
            else if (type.name == error_code_type)
                explain_error_code(place.traces->back(), *value);
        }
        return value;
    }

private:
    CoreResult<BsnValue> by_layout(NativeTypeDescription const& type, Reflection reflection, Place const& place)
    {
        if (type.kind != Kind::Struct && !type.obfuscated)
            return by_kind(type, reflection, place);

        TRY(check_members_known(type));
        auto const* layout = protocol_.wire_layouts().find(type.id);
        if (!layout || layout->is_reflection())
            return by_kind(type, TRY(reflected_scope(type, layout, reflection)), place);
        if (!layout->codec)
            return laid_out_struct(type, *layout, place);

        if constexpr (Place::is_traced)
            return layout->codec->decode({protocol_, type, *layout, reader_, place.traces, place.label, place.depth});
        else
            return layout->codec->decode({protocol_, type, *layout, reader_});
    }

    CoreResult<BsnValue> by_kind(NativeTypeDescription const& type, Reflection reflection, Place const& place)
    {
        switch (type.kind) {
        case Kind::Array: return array(type, reflection, place);
        case Kind::ByteString:
        // `counted_bytes` returns only a view, so the bytes are copied into the value.
        case Kind::Blob: return BsnValue{to_bytes(TRY(counted_bytes(type)))};
        case Kind::BitArray: return bit_array(type);
        case Kind::Bool: return BsnValue{TRY(reader_.read_bits(1)) != 0};
        case Kind::Choice: return choice(type, reflection, place);
        case Kind::Enum:
        // An enum is read like an integer, so a number within its range is kept even if the type
        // declares no such value. The encoder is stricter and refuses it.
        case Kind::Integer: return BsnValue{TRY(integer(type))};
        case Kind::FourCc: return BsnValue{BsnFourCc{TRY(word())}};
        case Kind::Void: return BsnValue{};
        case Kind::Optional: return optional(type, reflection, place);
        case Kind::Float32: return BsnValue{std::bit_cast<float>(TRY(word()))};
        case Kind::Float64: return BsnValue{std::bit_cast<double>(TRY(reader_.read_bits(64)))};
        case Kind::Struct: return declared_struct(type, reflection, place);
        // Invalid UTF-8 is replaced, not refused, so encoding such a string again doesn't give
        // back the original bytes.
        case Kind::String: return BsnValue{unicode::repaired(as_text(TRY(counted_bytes(type))))};
        case Kind::Alias: break;
        }
        // An alias adds no bits and no step to the path: its target is decoded at the same place.
        return decode(TRY(element_type_of(type)), reflection, place);
    }

    CoreResult<std::uint32_t> word() { return static_cast<std::uint32_t>(TRY(reader_.read_bits(32))); }

    CoreResult<Int128> integer(NativeTypeDescription const& type)
    {
        return read_ranged_integer(reader_, TRY(numeric_range_of(type)));
    }

    // The count is sent as a distance from the range's minimum, and a fixed count takes no bits. A
    // result that can't be a length, such as a negative one, is an error.
    CoreResult<std::uint64_t> length(NativeTypeDescription const& type)
    {
        return read_ranged_length(reader_, TRY(numeric_range_of(type)));
    }

    CoreResult<ByteView> counted_bytes(NativeTypeDescription const& type)
    {
        // The length comes first, directly at the current bit; the reader then skips to the next
        // byte boundary before the content.
        return reader_.view_byte_aligned(TRY(length(type)));
    }

    CoreResult<BsnValue> bit_array(NativeTypeDescription const& type)
    {
        auto const bit_count = TRY(length(type));
        auto data = TRY(reader_.read_bit_vector(bit_count));
        // The bit count is kept with the data because the bytes alone don't give it: 3 bits also
        // occupy a whole byte.
        return BsnValue{BsnBitArray{std::move(data), bit_count}};
    }

    CoreResult<BsnValue> array(NativeTypeDescription const& type, Reflection reflection, Place const& place)
    {
        auto const count = TRY(length(type));
        auto const element_type = TRY(element_type_of(type));
        BsnArray elements;
        // The count comes from the record, so it must not decide the allocation alone. With 40
        // bits left, at most 5 elements are reserved; smaller elements simply make the vector
        // grow.
        elements.reserve(std::min(count, reader_.remaining() / 8));
        for (std::uint64_t i = 0; i < count; ++i) {
            auto element = decode(element_type, reflection, place.element(i));
            if (!element)
                return fail_within(std::move(element).error(), "array element [{}]", i);
            elements.push_back(*std::move(element));
        }
        return BsnValue{std::move(elements)};
    }

    CoreResult<BsnValue> choice(NativeTypeDescription const& type, Reflection reflection, Place const& place)
    {
        auto const tag = TRY(integer(type));
        // Looked up by the member's declared value, not by its position: tags may have gaps, as
        // with 3 and 7 in a range of 0..7.
        auto const* member = type.member_valued(tag);
        if (!member)
            return fail(CoreError::BsnWire, "decoded choice index {} is not declared", tag);
        return make_choice(tag, TRY(decode(member->type, reflection, place.variant(tag))));
    }

    CoreResult<BsnValue> optional(NativeTypeDescription const& type, Reflection reflection, Place const& place)
    {
        // An absent optional ends after this bit and has no entry for its content.
        if (TRY(reader_.read_bits(1)) == 0)
            return BsnValue{BsnOptional{}};
        auto const content_type = TRY(element_type_of(type));
        return make_optional(TRY(decode(content_type, reflection, place.content())));
    }

    CoreResult<BsnValue> declared_struct(NativeTypeDescription const& type, Reflection reflection, Place const& place)
    {
        BsnStruct structure{type.id};
        structure.fields.reserve(type.members.size());
        // Members follow each other in declared order without filler, and each inherits the
        // permission to use reflection.
        for (auto const& member : type.members) {
            auto value = decode(member.type, reflection, place.member(member));
            if (!value)
                return fail_within(std::move(value).error(), "field {} of {} (#{})", member.display_name(),
                                   type.display_name(), type.id);
            structure.fields.push_back({member.value, member.name, *std::move(value)});
        }
        return BsnValue{std::move(structure)};
    }

    CoreResult<BsnValue> laid_out_struct(NativeTypeDescription const& type, WireLayout const& layout,
                                         Place const& place)
    {
        // All slots exist from the start because the members arrive in wire order but are stored
        // in declared order.
        BsnStruct structure{type.id, std::vector<BsnField>(type.members.size())};
        for (auto const& [position, filler_before] : layout.fields) {
            // `position` is an index into the member list, not the member's value: members with
            // the values -3, -2 and -1 have the positions 0, 1 and 2.
            auto const& member = type.members[position];
            TRY(skip_filler(filler_before, member, place));
            auto value = TRY(decode(member.type, Reflection::Refused, place.member(member)));
            structure.fields[position] = {member.value, member.name, std::move(value)};
        }
        return BsnValue{std::move(structure)};
    }

    CoreResult<> skip_filler(std::uint64_t width, NativeMember const& next, Place const& place)
    {
        // The content isn't checked. One read takes at most 64 bits, so a wider filler in a layout
        // would fail here.
        TRY(reader_.read_bits(width));
        if constexpr (Place::is_traced) {
            // The bits are already consumed, so the start is found by going back by `width`.
            // Without filler there is no entry.
            if (width != 0)
                place.below(".filler_before_" + next.display_name())
                    .add("ignored", "filler bits", reader_.position() - width, reader_.position());
        }
        return {};
    }

    NativeProtocol const& protocol_;
    // Shared with nested and handed-over decoders, and left wherever decoding stopped, also after
    // an error.
    BitReader& reader_;
    // The number of `decode` calls in progress on the path from the root to the current value.
    unsigned nesting_;
};

} // namespace

CoreResult<BsnValue> decode_value(NativeProtocol const& protocol, BitReader& reader, TypeId type_id,
                                  Reflection reflection)
{
    return Decoder<Untraced>(protocol, reader).decode(type_id, reflection, {});
}

CoreResult<DecodedValue> decode_value_at(NativeProtocol const& protocol, TypeId type_id, ByteView bytes,
                                         std::optional<std::uint64_t> bit_count, std::uint64_t start_bit)
{
    // `bit_count` is measured from the start of the buffer, not from `start_bit`: a limit of 20
    // with a start at 8 leaves 12 bits.
    auto reader = TRY(BitReader::create(bytes, bit_count, start_bit));
    auto value = TRY(decode_value(protocol, reader, type_id, Reflection::Refused));
    // The reader's position is absolute, so the start is subtracted: a value at 11..144 has 133
    // bits.
    return DecodedValue{std::move(value), reader.position() - start_bit};
}

CoreResult<TracedValue> decode_value_traced(NativeProtocol const& protocol, BitReader& reader, TypeId type_id)
{
    return decode_field_traced(protocol, reader, type_id, "value", 0, Reflection::Refused);
}

CoreResult<TracedValue> decode_field_traced(NativeProtocol const& protocol, BitReader& reader, TypeId type_id,
                                            std::string_view label, std::uint64_t depth, Reflection reflection)
{
    auto const start = reader.position();
    inspect::FieldTraces traces;
    // If decoding fails, the local list is dropped and the caller gets only the error.
    auto value = TRY(decode_field_traced(protocol, reader, type_id, label, depth, reflection, traces));
    return TracedValue{std::move(value), reader.position() - start, std::move(traces)};
}

CoreResult<BsnValue> decode_field_traced(NativeProtocol const& protocol, BitReader& reader, TypeId type_id,
                                         std::string_view label, std::uint64_t depth, Reflection reflection,
                                         inspect::FieldTraces& traces)
{
    // Marks where the new entries begin, so that sorting leaves those of earlier fields untouched.
    auto const traced_before = traces.size();
    Traced const place{&traces, std::string(label), depth};
    auto value = TRY(Decoder<Traced>(protocol, reader).decode(type_id, reflection, place));
    // Moves each value in front of its parts, which were added first. A failed decode returns
    // before this point and leaves its entries in the list unsorted.
    inspect::sort_field_traces(std::span(traces).subspan(traced_before));
    return value;
}

} // namespace sc2::bsn
