#pragma once

#include "product/product.h"
#include "system/clock.h"

#include <variant>

namespace app {

/// The phases of the games screen, from its entrance animation to entering a game.
struct GamesScreenMode {
    /// Not drawn yet.
    struct Hidden {};
    struct Reveal {
        static constexpr Duration length = 1310ms;
        Instant started;
    };
    struct Idle {};
    struct Entering {
        static constexpr Duration length = 1800ms;
        ProductKind card;
        Instant started;
    };
    /// Plays `Entering` backwards, from the progress that `Entering` had reached.
    struct Leaving {
        static constexpr Duration length = 200ms;
        float progress;
        Instant started;
    };

    GamesScreenMode() = default;
    template <class Phase>
    GamesScreenMode(Phase start) : phase(start)
    {}

    /// The phase's data, or null in any other phase.
    template <class Phase>
    Phase const* as() const
    {
        return std::get_if<Phase>(&phase);
    }
    template <class Phase>
    bool is() const
    {
        return as<Phase>() != nullptr;
    }

    /// Whether a game can be chosen now. This is possible even during the entrance animation.
    bool accepts_choice() const { return is<Idle>() || is<Reveal>(); }
    /// Whether the phase's animation has ended.
    bool is_settled(Instant now) const;

    std::variant<Hidden, Reveal, Idle, Entering, Leaving> phase;
};

} // namespace app
