#pragma once

#include "core/inspect/inspected.h"

#include <algorithm>
#include <optional>
#include <span>

namespace app::protocol_viewer {

/// The bits [start, end) of a record.
struct BitRange {
    std::uint64_t start = 0, end = 0;

    /// Empty for a field whose exact range is unknown.
    static BitRange of(inspect::InspectedField const& field)
    {
        return field.exact_range ? BitRange{field.start_bit, field.end_bit} : BitRange{};
    }

    static BitRange of_bytes(std::uint64_t first, std::uint64_t end) { return {8 * first, 8 * end}; }

    bool empty() const { return end <= start; }
    bool contains(std::uint64_t bit) const { return start <= bit && bit < end; }
    BitRange within(BitRange other) const { return {std::max(start, other.start), std::min(end, other.end)}; }
    bool operator==(BitRange const&) const = default;
};

/// Finds a bit's field by binary search, since this is done for each visible bit, among thousands of fields.
class BitCover {
public:
    BitCover() = default;
    explicit BitCover(std::span<inspect::InspectedField const>);

    /// The deepest field whose exact range holds the bit; of several at that depth, the last.
    std::optional<std::size_t> field_at(std::uint64_t bit) const;

private:
    /// Consecutive bits of one field, or of none. Ends where the next stretch starts.
    struct Stretch {
        std::uint64_t start = 0;
        std::optional<std::size_t> field;
    };

    std::vector<Stretch> stretches_;
};

} // namespace app::protocol_viewer
