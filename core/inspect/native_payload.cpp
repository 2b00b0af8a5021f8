#include "core/inspect/native_payload.h"

#include <algorithm>

namespace inspect {
namespace {

/// Traces are sorted with longer ones first, which would put an empty field between a field and its parts.
void put_empty_fields_first(FieldTraces& traces)
{
    for (auto first = traces.begin(); first != traces.end();) {
        auto const last = std::find_if(first, traces.end(), [&](FieldTrace const& trace) {
            return trace.start_bit != first->start_bit || trace.depth != first->depth;
        });
        auto const empty =
            std::find_if(first, last, [](auto const& trace) { return trace.end_bit == trace.start_bit; });
        std::rotate(first, empty, last);
        first = last;
    }
}

/// Some lists and optionals have no trace of their own, so their parts would seem to belong to the field before them.
/// Moves each part up to the nearest field that contains its bits.
void nest_by_range(FieldTraces& traces)
{
    struct Holder {
        FieldTrace const* trace;
        std::uint64_t traced_depth;
    };
    std::vector<Holder> holders;
    for (auto& trace : traces) {
        auto const holds_it = [&](Holder const& holder) {
            return holder.traced_depth < trace.depth && holder.trace->start_bit <= trace.start_bit &&
                   trace.end_bit <= holder.trace->end_bit;
        };
        while (holders.size() > 1 && !holds_it(holders.back()))
            holders.pop_back();
        holders.push_back({&trace, trace.depth});
        trace.depth = traces.front().depth + holders.size() - 1;
    }
}

} // namespace

void push_traces(InspectedFields& rows, FieldTraces traces)
{
    constexpr std::string_view root = "value";
    put_empty_fields_first(traces);
    nest_by_range(traces);
    constexpr std::size_t rows_around = 10; // for route, notes, rest and padding
    rows.reserve(std::min(rows.size() + traces.size(), most_rows) + rows_around);
    for (auto& trace : traces) {
        if (rows.size() == most_rows) {
            auto const& whole = traces.front();
            // The decoder may have stopped inside any field that seems to reach the end.
            for (auto& row : rows)
                row.exact_range = row.exact_range && (row.depth <= whole.depth || row.end_bit < whole.end_bit);
            rows.push_back({"payload.rest", std::string(too_many_fields), "bits", trace.start_bit, whole.end_bit,
                            whole.depth + 1});
            return;
        }
        if (trace.path.starts_with(root))
            trace.path.replace(0, root.size(), "payload");
        rows.push_back({std::move(trace.path), std::move(trace.value), trace.type_label, trace.start_bit, trace.end_bit,
                        trace.depth});
    }
}

TypeNameParts split_type_name(std::string_view name)
{
    constexpr std::string_view separator = "::";
    auto const last_part = [&](std::string_view text) {
        auto const found = text.rfind(separator);
        return found == text.npos ? text : text.substr(found + separator.size());
    };
    auto const end_of_scope = name.rfind(separator);
    return {end_of_scope == name.npos ? "Native" : last_part(name.substr(0, end_of_scope)), last_part(name)};
}

} // namespace inspect
