/*
 * Decodes three server-sent struct types whose wire form differs from what the schema describes.
 * custom_codec_for() finds the row for a type name, and its decode function reads the value from
 * the shared BitReader in CustomRead. Every field, even a meaningless one, must be consumed in
 * wire order with its exact width, or all later reads are out of step. When traces are wanted,
 * each part is recorded with its bit positions, followed by the whole struct.
 */
#include "core/games/sc2/native/custom_layouts.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/wire_layout.h"
#include "system/find.h"
#include "system/unicode.h"

#include <algorithm>
#include <array>

namespace sc2 {
namespace {

using bsn::BitReader;

// Takes the reader's current position as the end, so it must be called right after the last field
// has been read.
void trace_whole(CustomRead const& read, BsnValue const& value, std::uint64_t start)
{
    if (read.traces)
        read.traces->push_back(
            {std::string(read.label), bsn::value_text(value), "struct", start, read.reader.position(), read.depth});
}

// Like trace_whole(), uses the current position as the end, so nothing else may be read between
// the part and this call. Parts sit one level below their struct.
void trace_part(CustomRead const& read, std::string_view name, BsnValue const& value, std::string_view type_label,
                std::uint64_t start)
{
    if (read.traces)
        read.traces->push_back({fmt::format("{}.{}", read.label, name), bsn::value_text(value), type_label, start,
                                read.reader.position(), read.depth + 1});
}

/// A text in `ClubUserText` or `ClubSummaryInfo`. The width of its length field differs from the schema.
struct GeneratedString {
    // Compared with the member's name in the schema.
    std::string_view member;
    // In bits, while byte_limit counts bytes.
    std::uint64_t length_width;
    std::uint64_t byte_limit;
    bool is_optional = false;
};

// Each width is the smallest that holds its limit, yet it can carry more: 13 bits reach 8191 where
// 4096 is allowed, 8 bits reach 255 instead of 128, and 5 bits reach 31 instead of 24. The limit
// therefore needs its own check.
constexpr std::array club_strings{
    GeneratedString{"m_text", 13, 4096},
    GeneratedString{"m_name", 8, 128},
    GeneratedString{"m_tag", 5, 24, true},
};

CoreResult<BsnValue> read_generated_string(BitReader& reader, GeneratedString const& form)
{
    auto const length = TRY(reader.read_bits(form.length_width));
    if (length > form.byte_limit)
        return fail(CoreError::BsnWire, "generated string length {} exceeds {}", length, form.byte_limit);
    return BsnValue{unicode::repaired(as_text(TRY(reader.view_byte_aligned(length))))};
}

// Members listed in club_strings are read in their special form, all others as the schema
// describes them. An optional text starts with a presence bit; if that is 0, neither length nor
// text follows.
CoreResult<BsnValue> read_club_member(CustomRead const& read, NativeMember const& member)
{
    auto const form = std::ranges::find_if(club_strings, [&](auto const& row) { return member.name == row.member; });
    if (form == club_strings.end())
        return bsn::decode_value(read.protocol, read.reader, member.type, bsn::Reflection::Refused);
    if (!form->is_optional)
        return read_generated_string(read.reader, *form);
    if (TRY(read.reader.read_bits(1)) == 0)
        return BsnValue{BsnOptional{}};
    return bsn::make_optional(TRY(read_generated_string(read.reader, *form)));
}

CoreResult<BsnValue> decode_club_struct(CustomRead const& read)
{
    auto const start = read.reader.position();
    // Sized up front because the fields arrive in wire order but are stored at their declared
    // position. With the layout (2, 0), (0, 5), the first value goes to fields[2], then five
    // filler bits are dropped and the next value goes to fields[0].
    BsnStruct structure{read.type.id, std::vector<BsnField>(read.type.members.size())};
    for (auto const& [position, filler_before] : read.layout.fields) {
        TRY(read.reader.read_bits(filler_before));
        auto const& member = read.type.members[position];
        // Taken after the filler, so that the trace of the member covers only its own bits.
        auto const member_start = read.reader.position();
        auto value = TRY(read_club_member(read, member));
        // Must come before the value is moved into the structure.
        trace_part(read, member.name.value_or("field"), value, "value", member_start);
        structure.fields[position] = {member.value, member.name, std::move(value)};
    }
    BsnValue value{std::move(structure)};
    trace_whole(read, value, start);
    return value;
}

CoreResult<> skip_fields(BitReader& reader, std::initializer_list<std::uint64_t> widths)
{
    for (auto const width : widths)
        TRY(reader.read_bits(width));
    return {};
}

// The 3-bit count can reach 7, but more than four words are refused. A count of 2 takes 3 + 2 * 32
// = 67 bits.
CoreResult<> skip_category_array(BitReader& reader)
{
    constexpr std::uint64_t most_words = 4;
    auto const count = TRY(reader.read_bits(3));
    if (count > most_words)
        return fail(CoreError::BsnWire, "generated category array count {} exceeds four", count);
    for (std::uint64_t i = 0; i < count; ++i)
        TRY(reader.read_bits(32));
    return {};
}

// The 7-bit length can reach 127, but only 124 is accepted. Unlike the array's words, the bytes
// are read aligned.
CoreResult<> skip_category_string(BitReader& reader)
{
    constexpr std::uint64_t most_bytes = 124;
    auto const length = TRY(reader.read_bits(7));
    if (length > most_bytes)
        return fail(CoreError::BsnWire, "generated category string length {} exceeds {}", length, most_bytes);
    TRY(reader.view_byte_aligned(length));
    return {};
}

/// Skips the meaningless fields that the server puts between the members of a category.
CoreResult<> skip_generated_category_fields(BitReader& reader)
{
    // Up to the variant this takes 139 bits if both arrays are empty: 24 + 3 + 32 + 3 + 77. Each
    // array word adds 32.
    TRY(skip_fields(reader, {8, 16}));
    TRY(skip_category_array(reader));
    TRY(skip_fields(reader, {32}));
    TRY(skip_category_array(reader));
    TRY(skip_fields(reader, {32, 16, 29}));

    // The variant decides what follows. Variant 1 must fail: with no known length for it, the
    // position of the next member can't be determined.
    switch (auto const variant = TRY(reader.read_bits(2))) {
    case 0: return skip_category_string(reader);
    case 2: return skip_fields(reader, {32, 16});
    case 3: return skip_fields(reader, {16, 32});
    default: return fail(CoreError::BsnWire, "unsupported generated category variant {}", variant);
    }
}

CoreResult<BsnField> read_category_number(CustomRead const& read, std::string_view name, std::uint64_t width,
                                          std::string_view type_label)
{
    auto const start = read.reader.position();
    BsnValue value{Int128{TRY(read.reader.read_bits(width))}};
    // The wire carries no member index, so it is taken from the schema by name. A schema without
    // that member is an error.
    auto const* member = read.type.member_named(name);
    if (!member)
        return fail(CoreError::BsnWire, "category metadata omits field {}", name);
    trace_part(read, name, value, type_label, start);
    return BsnField{member->value, member->name, std::move(value)};
}

CoreResult<BsnValue> decode_category_description(CustomRead const& read)
{
    auto const start = read.reader.position();
    // Separate statements fix the order of the reads: name, generated fields, id, sort order. The
    // struct below is then put together in a different order, with the id first.
    auto name = TRY(read_category_number(read, "m_name", 32, "uint32"));

    auto const generated_start = read.reader.position();
    TRY(skip_generated_category_fields(read.reader));
    // Records the skipped bits under a placeholder value, so that the trace has no gap between
    // m_name and m_id.
    trace_part(read, "generated", {std::string("ignored")}, "generated fields", generated_start);

    auto id = TRY(read_category_number(read, "m_id", 8, "uint8"));
    auto sort_order = TRY(read_category_number(read, "m_sortOrder", 16, "uint16"));
    BsnValue value{BsnStruct{read.type.id, {std::move(id), std::move(name), std::move(sort_order)}}};
    trace_whole(read, value, start);
    return value;
}

// The club types take member order and filler from the layout. The category decoder has its order
// built in and never looks at the layout, hence the false.
constexpr std::array custom_codecs{
    CustomCodec{"Battlenet::Club::ClubUserText", decode_club_struct, "club user text is inbound-only", true},
    CustomCodec{"Battlenet::Club::ClubSummaryInfo", decode_club_struct, "club summary information is inbound-only",
                true},
    CustomCodec{"Battlenet::Conference::CategoryDescription", decode_category_description,
                "generated category descriptions are inbound-only", false},
};

} // namespace

// Needs the full type name, namespaces included. The result points into a constant table, so it
// stays valid for the whole run.
CustomCodec const* custom_codec_for(std::string_view type_name)
{
    return first_with(custom_codecs, type_name, &CustomCodec::type_name);
}

} // namespace sc2
