/*
 * Flattens nested fields into sorted stretches, so that one binary search finds a bit's field. The
 * constructor cuts the record at each field boundary and then paints the fields over the stretches
 * in their order.
 */
#include "app/protocol_viewer/model/bit_cover.h"

namespace app::protocol_viewer {
namespace {

/// The bits at which a field starts or ends, ascending.
std::vector<std::uint64_t> boundaries(std::span<inspect::InspectedField const> fields)
{
    std::vector<std::uint64_t> bits;
    bits.reserve(2 * fields.size());
    for (auto const& field : fields)
        if (auto const range = BitRange::of(field); !range.empty())
            bits.insert(bits.end(), {range.start, range.end});
    std::ranges::sort(bits);
    bits.erase(std::unique(bits.begin(), bits.end()), bits.end());
    return bits;
}

} // namespace

BitCover::BitCover(std::span<inspect::InspectedField const> fields)
{
    auto const bits = boundaries(fields);
    stretches_.reserve(bits.size());
    for (auto const bit : bits)
        stretches_.push_back({.start = bit});
    for (std::size_t index = 0; index < fields.size(); ++index) {
        auto const range = BitRange::of(fields[index]);
        auto stretch = std::ranges::lower_bound(stretches_, range.start, {}, &Stretch::start);
        // Fields [0, 16) and [3, 11) give stretches at 0, 3, 11 and 16, and the deeper second
        // field takes just the one at 3.
        for (; stretch != stretches_.end() && range.contains(stretch->start); ++stretch)
            if (!stretch->field || fields[*stretch->field].depth <= fields[index].depth)
                stretch->field = index;
    }
}

std::optional<std::size_t> BitCover::field_at(std::uint64_t bit) const
{
    // The stretch before the first one that starts after the bit holds it. The last stretch starts
    // where the furthest field ends, so it has no field.
    auto const next = std::ranges::upper_bound(stretches_, bit, {}, &Stretch::start);
    return next == stretches_.begin() ? std::nullopt : std::prev(next)->field;
}

} // namespace app::protocol_viewer
