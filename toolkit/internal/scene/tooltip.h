#pragma once

#include "toolkit/internal/scene/pointer.h"

namespace toolkit {

/// Decides when a window shows which tooltip.
class Tooltip {
public:
    /// Follows what the pointer is over. Only its moves start the wait: what comes to lie under it shows none by
    /// itself.
    void follow(Pointer const&);
    /// No tooltip until the pointer comes to another element.
    void dismiss();

    /// Nothing unless one is due.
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
