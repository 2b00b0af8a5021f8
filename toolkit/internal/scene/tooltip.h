#pragma once

#include "toolkit/internal/scene/pointer.h"

namespace toolkit {

/// Decides when a window shows which tooltip.
class Tooltip {
public:
    /// Updates the hovered element. Only a move of the pointer starts the delay: an element that moves under a resting
    /// pointer shows no tooltip.
    void follow(Pointer const&);
    /// Shows no tooltip until the pointer is over another element.
    void dismiss();

    /// Returns the tooltip, or an empty element if none is due.
    Element build(Pointer const&) const;
    /// Beside the pointer, on the side that has room.
    Point corner(Size tooltip, Rect window) const;

private:
    enum class Phase { Waiting, Shown, Dismissed };

    void close(Phase next);

    std::optional<uint64_t> owner_; ///< the key of the hovered node that has a tooltip
    std::optional<Point> pointer_;
    Phase phase_ = Phase::Waiting;
    Point anchor_;
    Task wait_;
};

} // namespace toolkit
