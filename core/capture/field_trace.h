#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace inspect {

/// One field of a dissected record: where it lies, what it is called and how it reads.
struct FieldTrace {
    /// "value" is the whole record; below it "value.m_body", "value.displays.count", "value.displays[0].realm".
    std::string path;
    std::string value;
    /// The wire type. Always a constant text.
    std::string_view type_label;
    /// The bits [start_bit, end_bit), counted from the record's first bit, routing header included.
    std::uint64_t start_bit = 0;
    std::uint64_t end_bit = 0;
    /// 0 for the whole record, 1 for its fields, more for theirs.
    std::uint64_t depth = 0;

    bool operator==(FieldTrace const&) const = default;
};

using FieldTraces = std::vector<FieldTrace>;

/// A viewer lists no more fields than this, and a record of some megabytes may have millions. Whoever traces it need
/// not gather more.
constexpr std::size_t most_fields = 50'000;

inline bool are_enough(FieldTraces const& fields)
{
    return fields.size() > most_fields;
}

/// Puts the list into the order in which it reads as a tree: by bit, each field before those inside it.
void sort_field_traces(std::span<FieldTrace>);

/// A decoded record together with its fields in tree order.
template <typename Record>
struct TracedRecord {
    Record record;
    FieldTraces fields;

    /// Closes a traced decode: adds the entry for the whole record and sorts.
    static TracedRecord finish(Record record, FieldTraces fields, std::string_view type_label, std::string value,
                               std::uint64_t start_bit, std::uint64_t end_bit)
    {
        fields.push_back({"value", std::move(value), type_label, start_bit, end_bit, 0});
        sort_field_traces(fields);
        return {std::move(record), std::move(fields)};
    }
};

} // namespace inspect
