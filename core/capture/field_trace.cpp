#include "core/capture/field_trace.h"

#include <algorithm>
#include <tuple>

namespace inspect {

void sort_field_traces(std::span<FieldTrace> fields)
{
    // The ends change sides: of two fields that start together, the longer one holds the other.
    auto const is_earlier = [](FieldTrace const& a, FieldTrace const& b) {
        return std::tie(a.start_bit, a.depth, b.end_bit) < std::tie(b.start_bit, b.depth, a.end_bit);
    };
    // Moving a hundred thousand of them about takes longer than decoding them.
    if (!std::ranges::is_sorted(fields, is_earlier))
        std::ranges::stable_sort(fields, is_earlier);
}

} // namespace inspect
