#pragma once

#include "system/clock.h"

#include <cstdint>
#include <optional>
#include <span>
#include <unordered_set>
#include <vector>

namespace ui {

using RowId = uint64_t;

/// The positions of rows that left the previous list and of rows that entered the current one, ascending.
struct RowDiff {
    std::vector<size_t> leaving, entering;

    /// Returns none if the rows that stay have changed their order.
    static std::optional<RowDiff> between(std::span<RowId const> previous, std::span<RowId const> current);
    bool operator==(RowDiff const&) const = default;
};

enum class RowPhase : uint8_t { Static, Entering, Leaving };

struct AnimatedRow {
    RowId id = 0;
    RowPhase phase = RowPhase::Static;
    size_t index = 0; ///< in the previous list for a leaving row, else in the current one

    bool operator==(AnimatedRow const&) const = default;
};

/// The rows sliding into and out of a list since its last change. The owner keeps the instant of that change.
struct RowAnimation {
    std::vector<RowId> entries; ///< the rows before the change
    std::unordered_set<RowId> entering, leaving;
    bool is_reset = false; ///< too much has changed to follow: the list simply shows its new rows

    static RowAnimation reset() { return {.is_reset = true}; }
    /// Returns none for equal lists, and a reset for a new order or for 25 or more changed rows.
    static std::optional<RowAnimation> between(std::span<RowId const> previous, std::span<RowId const> current);

    Duration duration() const { return is_reset ? 180ms : 240ms; }
    /// The rows to draw, in order: the current ones, and the leaving ones where they stood.
    std::vector<AnimatedRow> merged_rows(std::span<RowId const> current) const;
};

} // namespace ui
