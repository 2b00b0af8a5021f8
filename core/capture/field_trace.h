#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace inspect {

/// One field of a decoded record: its position, its name and its value as text.
struct FieldTrace {
    /// "value" is the whole record; below it "value.m_body", "value.displays.count", "value.displays[0].realm".
    std::string path;
    std::string value;
    /// The wire type, always a string literal.
    std::string_view type_label;
    /// The bits [start_bit, end_bit), counted from the record's first bit, routing header included.
    std::uint64_t start_bit = 0;
    std::uint64_t end_bit = 0;
    /// 0 for the whole record, 1 for its fields, 2 for fields inside these.
    std::uint64_t depth = 0;

    bool operator==(FieldTrace const&) const = default;
};

using FieldTraces = std::vector<FieldTrace>;

/// The limit of fields that a viewer lists. A record of some megabytes may have millions, so a decoder may stop tracing
/// beyond this.
constexpr std::size_t most_fields = 50'000;

inline bool are_enough(FieldTraces const& fields)
{
    return fields.size() > most_fields;
}

/// Sorts fields into tree order: by first bit, and each field before the fields inside it.
void sort_field_traces(std::span<FieldTrace>);

/// A decoded record together with its fields in tree order.
template <typename Record>
struct TracedRecord {
    Record record;
    FieldTraces fields;

    /// Completes a traced decode: adds the entry for the whole record and sorts.
    static TracedRecord finish(Record record, FieldTraces fields, std::string_view type_label, std::string value,
                               std::uint64_t start_bit, std::uint64_t end_bit)
    {
        fields.push_back({"value", std::move(value), type_label, start_bit, end_bit, 0});
        sort_field_traces(fields);
        return {std::move(record), std::move(fields)};
    }
};

} // namespace inspect
