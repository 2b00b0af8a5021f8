/*
 * Decides for each phase whether its animation is over: a timed phase settles once its `length`
 * has passed, `Reveal` at exactly 1310 ms, while `Hidden` never counts as settled.
 */
#include "app/state/games_screen_mode.h"

#include "system/overloaded.h"

namespace app {

bool GamesScreenMode::is_settled(Instant now) const
{
    return std::visit(Overloaded{
                          [](Hidden) { return false; },
                          [](Idle) { return true; },
                          [now](auto const& timed) { return now - timed.started >= timed.length; },
                      },
                      phase);
}

} // namespace app
