#include "core/capture/field_trace.h"

#include <algorithm>
#include <tuple>

namespace inspect {

void sort_field_traces(FieldTraces& fields)
{
    // The ends change sides: of two fields that start together, the longer one holds the other.
    std::ranges::stable_sort(fields, [](FieldTrace const& a, FieldTrace const& b) {
        return std::tie(a.start_bit, a.depth, b.end_bit) < std::tie(b.start_bit, b.depth, a.end_bit);
    });
}

} // namespace inspect
