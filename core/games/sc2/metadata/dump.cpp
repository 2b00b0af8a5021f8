/*
 * Turns binary type records into type descriptions. A record is one byte with the kind and two
 * flags, followed, as far as the kind has them, by a range, an element type, the member values and
 * the member types. `parse_type_description` cuts the record out of the image, lets a
 * `RecordReader` consume it to the last byte, and then attaches the names, which come from a
 * separate string record. The first failure ends the conversion, and in `to_metadata` that means
 * the conversion of the whole dump.
 */
#include "core/games/sc2/metadata/dump.h"

#include "system/unicode.h"

namespace sc2 {
namespace {

using Kind = NativeTypeKind;
using Names = std::vector<std::optional<std::string>>;

// Parts of a record's first byte.
constexpr std::uint8_t kind_code_mask = 0x3F;
constexpr std::uint8_t obfuscated_flag = 0x40;
constexpr std::uint8_t dense_flag = 0x80;
constexpr std::uint8_t last_kind_code = 16;

// Part of a range's control byte. The top bit tells how the game stores the value, which doesn't matter on the wire.
constexpr std::uint8_t width_mask = 0x7F;

/// Encodings 0 to 7 are i8, u8, i16, u16, i32, u32, i64 and u64.
constexpr std::uint8_t last_encoding = 7;

// Limits the memory that a few bytes can claim: a dense record implies its member count by its
// range alone, without listing the values.
constexpr Int128 most_members = 1'000'000;

bool is_signed(std::uint8_t encoding)
{
    return encoding % 2 == 0;
}

/// Reads a record from start to end. All numbers are big-endian.
class RecordReader {
public:
    explicit RecordReader(ByteView record) : rest_(record) {}

    std::size_t remaining() const { return rest_.size(); }

    CoreResult<std::uint8_t> read_byte(char const* if_missing) { return TRY(take(1, if_missing)).front(); }

    CoreResult<std::uint32_t> read_u32()
    {
        return read_big_endian<std::uint32_t>(TRY(take(4, "u32 metadata is truncated")));
    }

    CoreResult<Int128> read_integer(std::uint8_t encoding)
    {
        if (encoding > last_encoding)
            return fail(CoreError::Metadata, "unknown BSN integer encoding {}", encoding);
        // Two encodings share each width, so the size is 2 to the power of encoding / 2: encodings
        // 4 and 5 both take 1 << 2 = 4 bytes.
        auto const bytes = TRY(take(std::size_t{1} << encoding / 2, "integer metadata is truncated"));
        Int128 const value = read_big_endian<std::uint64_t>(bytes);
        // The bytes were read as unsigned, so a signed value with its top bit set is too high by 2
        // to the power of its bit count: fffe as i16 is 65534 - 65536 = -2. 128 bits have room for
        // the 1 << 64 that an i64 needs.
        bool const is_negative = is_signed(encoding) && bytes.front() >= 0x80;
        return is_negative ? value - (Int128{1} << 8 * bytes.size()) : value;
    }

    CoreResult<BsnRange> read_range(BsnRange::Encoding form)
    {
        // Kept in the reader because the member values, which may follow later in the record, use
        // the encoding of the range.
        value_encoding_ = TRY(read_byte("integer-range metadata is truncated"));
        // The fixed form has no control byte and one value, which serves as both ends of the
        // range.
        if (form == BsnRange::Encoding::Fixed) {
            auto const value = TRY(read_integer(value_encoding_));
            return BsnRange{form, 0, value, value};
        }
        std::uint64_t const width = TRY(read_byte("integer-range control byte is missing")) & width_mask;
        auto const minimum = TRY(read_integer(value_encoding_));
        auto const maximum = TRY(read_integer(value_encoding_));
        return BsnRange{form, width, minimum, maximum};
    }

    /// Call this after reading the range. A dense type's record lists no members: there is one for every value.
    CoreResult<> read_member_values(NativeTypeDescription& type)
    {
        // A dense range from -2 to -1 gives -1 + 2 + 1 = 2 members, with the values -2 and -1. If
        // the maximum is below the minimum, the count is zero or negative and the loop adds
        // nothing.
        auto const count = type.dense ? type.range->maximum - type.range->minimum + 1 : TRY(read_count());
        if (count > most_members)
            return fail(CoreError::Metadata, "indexed-type count is unreasonable");
        for (Int128 i = 0; i < count; ++i) {
            auto const value = type.dense ? type.range->minimum + i : TRY(read_integer(value_encoding_));
            type.members.push_back({value});
        }
        return {};
    }

private:
    // All reads end up here, so none goes beyond the record. A failed read leaves the position
    // unchanged.
    CoreResult<ByteView> take(std::size_t count, char const* if_missing)
    {
        if (count > rest_.size())
            return fail(CoreError::Metadata, if_missing);
        auto const bytes = rest_.first(count);
        rest_ = rest_.subspan(count);
        return bytes;
    }

    CoreResult<Int128> read_count()
    {
        auto const encoding = TRY(read_byte("indexed-type count encoding is missing"));
        // A count can't be negative, so only the unsigned encodings 1, 3, 5 and 7 are accepted.
        if (encoding > last_encoding || is_signed(encoding))
            return fail(CoreError::Metadata, "unsupported indexed-type count encoding {}", encoding);
        return read_integer(encoding);
    }

    ByteView rest_;
    std::uint8_t value_encoding_ = 0;
};

CoreResult<> read_payload(RecordReader& reader, NativeTypeDescription& type)
{
    // The order of these steps is the layout of the record. The range must come first, because
    // reading it sets the encoding of the member values.
    if (has_declared_range(type.kind) || type.kind == Kind::Struct) {
        bool const may_be_fixed = type.kind == Kind::Array || type.kind == Kind::BitArray || type.kind == Kind::Blob;
        // The dense flag has two meanings: for these three kinds it selects the fixed form of the
        // range, and for kinds with members it says that they fill the range.
        auto const form = type.dense && may_be_fixed ? BsnRange::Encoding::Fixed : BsnRange::Encoding::BitWidth;
        type.range = TRY(reader.read_range(form));
    }
    if (has_element(type.kind))
        type.element_type = TRY(reader.read_u32());
    if (has_members(type.kind))
        TRY(reader.read_member_values(type));
    // The record lists all values before all types, so the types need a second pass over the
    // members. Enum values have no types.
    if (type.kind != Kind::Enum) {
        for (auto& member : type.members)
            member.type = TRY(reader.read_u32());
    }
    return {};
}

CoreResult<std::size_t> offset_of(std::vector<std::size_t> const& offsets, TypeId id)
{
    if (id >= offsets.size())
        return fail(CoreError::Metadata, "BSN type id {} is out of range", id);
    return offsets[id];
}

CoreResult<ByteView> record_at(ByteView image, std::size_t start, MetadataDump::Ends const& ends, std::string_view what)
{
    // The start must be a key of the index, so an offset at which no record is known to start is
    // refused.
    auto const end = ends.find(start);
    if (end == ends.end())
        return fail(CoreError::Metadata, "{} record has no end", what);
    // With start <= end <= image size, the subtraction below can't wrap around and the part lies
    // within the image.
    if (end->second < start || end->second > image.size())
        return fail(CoreError::Metadata, "{} record lies outside the image", what);
    return image.subspan(start, end->second - start);
}

CoreResult<std::optional<std::string>> name_at(MetadataDump const& dump, std::size_t offset)
{
    // Offset 0 stands for "no name", so it must be handled before the check of the string region.
    if (offset == 0)
        return std::nullopt;
    if (offset < dump.string_region_start || offset >= dump.image.size())
        return fail(CoreError::Metadata, "dump-string offset is outside the string region");
    auto const rest = as_text(dump.image).substr(offset);
    auto const name = rest.substr(0, rest.find('\0'));
    // If there is no NUL, `find` returns `npos` and the name is the whole rest. Otherwise the name
    // is at least one character shorter.
    if (name.size() == rest.size())
        return fail(CoreError::Metadata, "dump string is not NUL-terminated");
    if (!unicode::is_valid(name))
        return fail(CoreError::Metadata, "dump string is not valid UTF-8");
    return std::string(name);
}

/// The name of the type, then the names of its members.
CoreResult<Names> names_of(MetadataDump const& dump, TypeId id)
{
    Names names;
    auto const start = TRY(offset_of(dump.string_offsets, id));
    if (start == 0)
        return names;

    RecordReader reader(TRY(record_at(dump.image, start, dump.string_record_ends, "string")));
    // Whole groups of four bytes let the loop below end at exactly zero remaining bytes.
    if (reader.remaining() % 4 != 0)
        return fail(CoreError::Metadata, "string record for type {} is not u32-aligned", id);
    while (reader.remaining() != 0)
        names.push_back(TRY(name_at(dump, TRY(reader.read_u32()))));
    return names;
}

} // namespace

CoreResult<NativeTypeDescription> MetadataDump::parse_type_description(TypeId id) const
{
    auto const record = TRY(record_at(image, TRY(offset_of(record_offsets, id)), record_ends, "dump"));
    if (record.empty())
        return fail(CoreError::Metadata, "dump record for type {} is empty", id);
    auto const kind_code = record.front() & kind_code_mask;
    if (kind_code == 0 || kind_code > last_kind_code)
        return fail(CoreError::Metadata, "unknown BSN type tag {}", kind_code);

    // Kind codes on the wire are one higher than the enumerators. A first byte of 0x87 has the
    // code 7, thus the enumerator with the value 6, and the dense flag.
    NativeTypeDescription type{
        .id = id,
        .kind = static_cast<Kind>(kind_code - 1),
        .dense = (record.front() & dense_flag) != 0,
        .obfuscated = (record.front() & obfuscated_flag) != 0,
    };
    RecordReader reader(record.subspan(1));
    TRY(read_payload(reader, type));
    // Bytes left over mean that the record doesn't fit the layout of its kind.
    if (reader.remaining() != 0)
        return fail(CoreError::Metadata, "{} dump record for type {} has {} unparsed bytes", kind_name(type.kind), id,
                    reader.remaining());

    auto names = TRY(names_of(*this, id));
    // Makes room for one name for the type and one for each member, so the accesses below are in
    // bounds. Missing names become empty, also if there is no string record at all, and surplus
    // names are dropped.
    names.resize(1 + type.members.size());
    type.name = std::move(names.front());
    for (std::size_t i = 0; i < type.members.size(); ++i)
        type.members[i].name = std::move(names[1 + i]);
    return type;
}

CoreResult<NativeMetadata> MetadataDump::to_metadata() const
{
    std::vector<NativeTypeDescription> types;
    // The position in `record_offsets` is the id, so the ids are unique, as `NativeMetadata`
    // requires.
    for (TypeId id = 0; id < record_offsets.size(); ++id)
        types.push_back(TRY(parse_type_description(id)));
    return NativeMetadata(std::move(types));
}

} // namespace sc2
