/*
 * Starts the closing animation of one tab at a time, tells when it ends, and reports whether the
 * strip still needs animating.
 */
#include "app/chat/tabs.h"

#include "app/state/timing.h"

namespace app {

bool TabMotion::begin_closing(TabId tab_id, Instant now)
{
    if (closing)
        return false;
    strip.cancel_drag();
    closing = {tab_id, now};
    return true;
}

std::optional<Instant> TabMotion::closing_due() const
{
    return closing ? std::optional(closing->started + ClosingTab::length) : std::nullopt;
}

bool TabMotion::settle(Instant now)
{
    title_scrolls.prune(now);
    bool const switching = runs_on(switched_at, switch_time, now);
    // `closing` counts as running even after its length, until `TabSet::finish_closing` clears it.
    return switching || closing || strip.running(now) || title_scrolls.running(now);
}

} // namespace app
