/*
 * Does an agenda's due deeds on its own thread, holding the world's lock except while it waits for
 * the next one.
 */
#include "realm/living.h"

#include "system/thread.h"

namespace realm {

Living::Living(Agenda& agenda, std::recursive_mutex& world)
    : thread_([this, &agenda, &world](std::stop_token const& stop) { live(stop, agenda, world); })
{}

void Living::live(std::stop_token const& stop, Agenda& agenda, std::recursive_mutex& world)
{
    name_this_thread("realm-residents");
    std::unique_lock lock(world);
    while (!stop.stop_requested()) {
        agenda.act();
        auto const next = agenda.next_deed();
        // Wakes at the next deed's time, on a stop request, or when notified that the next deed
        // has changed. Without a deed, it waits for the latter two.
        agenda_changed_.wait_until(lock, stop, next.value_or(Instant::max()),
                                   [&] { return agenda.next_deed() != next; });
    }
}

} // namespace realm
