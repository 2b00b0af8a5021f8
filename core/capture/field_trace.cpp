#include "core/capture/field_trace.h"

#include <algorithm>
#include <tuple>

namespace inspect {

void sort_field_traces(std::span<FieldTrace> fields)
{
    // `end_bit` is compared in reverse: of two fields with the same start, the longer one contains the other.
    auto const is_earlier = [](FieldTrace const& a, FieldTrace const& b) {
        return std::tie(a.start_bit, a.depth, b.end_bit) < std::tie(b.start_bit, b.depth, a.end_bit);
    };
    // Sorting 100,000 fields takes longer than decoding them.
    if (!std::ranges::is_sorted(fields, is_earlier))
        std::ranges::stable_sort(fields, is_earlier);
}

} // namespace inspect
