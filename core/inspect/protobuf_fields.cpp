/*
 * Lists the top-level fields of a protobuf message whose type isn't known. One loop reads field
 * after field, gives each a path and formats it by its wire type, while positions are converted
 * from the message to the record that contains it. The blanked ranges are consulted before a key
 * is read and again for the contents of a byte field. The loop ends at the end of the message, at
 * a blanked key, at the row limit or at a field that can't be parsed.
 */
#include "core/inspect/protobuf_fields.h"

#include "core/inspect/preview.h"
#include "core/wire/protobuf.h"
#include "system/unicode.h"

#include <fmt/core.h>

#include <algorithm>
#include <map>

namespace inspect {
namespace {

class ProtobufRows {
public:
    ProtobufRows(InspectedFields& rows, ProtobufMessage const& message) : rows_(rows), message_(message) {}

    void walk()
    {
        proto::FieldReader reader(message_.bytes);
        // A field takes at least two bytes, a key and a value or length, so half the size is a
        // fair estimate. With 4 rows and 100 bytes this reserves 55, unless the limit is lower.
        // The extra one is for the closing `.rest` row.
        rows_.reserve(std::min(rows_.size() + message_.bytes.size() / 2, most_rows) + 1);
        for (auto start = message_.offset; reader.offset() < message_.bytes.size();) {
            // Filler in place of a field's key would be parsed as fields that were never sent.
            if (blanked_within({start, start + 1}))
                return add_rest(start, redacted, "redacted bytes");
            // The limit counts rows that were in the list before this message too. It's checked
            // between fields, so a byte field with its two rows and the closing row can end up to
            // two above it.
            if (rows_.size() >= most_rows)
                return add_rest(start, too_many_fields, "bytes");
            // A parse error and a missing field both become an empty optional, which ends the walk
            // without a row for the remaining bytes.
            auto const field = reader.next_field().value_or(std::nullopt);
            if (!field)
                return;
            auto const end = message_.offset + reader.offset();
            add_field(*field, {start, end});
            start = end;
        }
    }

private:
    void add_rest(std::size_t start, std::string_view value, std::string_view label)
    {
        add(fmt::format("{}.rest", message_.prefix), std::string(value), label,
            {start, message_.offset + message_.bytes.size()});
    }

    void add_field(proto::Field const& field, ByteRange range)
    {
        // Called once per field, because the call also counts the occurrence.
        auto const path = next_path(field.number);
        switch (field.type) {
        case proto::WireType::Varint: return add(path, std::to_string(field.value), "protobuf varint", range);
        // The wire type doesn't tell whether a fixed-width field holds an integer or a
        // floating-point number, so its bits are shown in hex.
        case proto::WireType::Fixed64:
            return add(path, fmt::format("0x{:016x}", field.value), "protobuf fixed64", range);
        case proto::WireType::Fixed32:
            return add(path, fmt::format("0x{:08x}", field.value), "protobuf fixed32", range);
        case proto::WireType::Bytes: return add_bytes(path, field.bytes, range);
        }
    }

    void add_bytes(std::string const& path, ByteView contents, ByteRange range)
    {
        // Contents come last in a field, after key and length, so they're counted back from its
        // end: three bytes in a field at 10..15 lie at 12..15.
        ByteRange const contents_range{range.end - contents.size(), range.end};
        // Empty contents have no byte to blank, yet an empty range inside a blanked one would
        // still match.
        auto const* const secret = contents.empty() ? nullptr : blanked_within(contents_range);
        // Contents count as a secret when a blanked range matches them exactly. Any other overlap
        // keeps the preview and adds a note. A secret isn't called text, since its filler could
        // happen to be valid UTF-8.
        bool const is_secret = secret && *secret == contents_range;
        bool const is_text = !is_secret && unicode::is_valid(as_text(contents));
        auto const value = is_secret ? std::string(redacted)
                           : secret  ? fmt::format("{} · partly {}", byte_preview(contents), redacted)
                                     : byte_preview(contents);

        add(path, value, is_text ? "protobuf string" : "protobuf bytes", range);
        if (!contents.empty())
            add(path + ".value", value, is_text ? "string contents" : "byte contents", contents_range, 2);
    }

    /// Returns the first blanked range that overlaps `range`.
    ByteRange const* blanked_within(ByteRange range) const
    {
        // Finds the first range that ends after `range.start`, which needs the ranges in ascending
        // order. With blanked ranges 4..8 and 12..16, a query for 8..9 finds 12..16, which starts
        // too late, so the result is null. A query for 10..13 matches it.
        auto const found = std::ranges::upper_bound(message_.blanked, range.start, {}, &ByteRange::end);
        return found != message_.blanked.end() && found->start < range.end ? &*found : nullptr;
    }

    std::string next_path(std::uint32_t number)
    {
        auto const name = number < message_.field_names.size() ? message_.field_names[number] : "";
        auto const path = name.empty() ? fmt::format("{}.field_{}", message_.prefix, number)
                                       : fmt::format("{}.{}", message_.prefix, name);
        // The first occurrence has a plain path and the second ends in `[1]`, as it isn't known in
        // advance whether a field repeats.
        auto const earlier = occurrences_[number]++;
        return earlier == 0 ? path : fmt::format("{}[{}]", path, earlier);
    }

    void add(std::string path, std::string value, std::string_view label, ByteRange range, std::uint64_t depth = 1)
    {
        rows_.push_back(
            {std::move(path), std::move(value), label, 8 * range.start, 8 * range.end, depth, true, message_.region});
    }

    // Both are references, so they must outlive this object, which exists for a single call.
    InspectedFields& rows_;
    ProtobufMessage const& message_;
    std::map<std::uint32_t, std::size_t> occurrences_;
};

} // namespace

void push_protobuf_fields(InspectedFields& rows, ProtobufMessage const& message)
{
    ProtobufRows(rows, message).walk();
}

} // namespace inspect
