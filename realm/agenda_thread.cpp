/*
 * Sleeps until the agenda's earliest action is due, runs what is due and sleeps again, giving up
 * the world's lock while it waits.
 */
#include "realm/agenda_thread.h"

#include "system/thread.h"

namespace realm {

AgendaThread::AgendaThread(Agenda& agenda, std::recursive_mutex& world)
    : thread_([this, &agenda, &world](std::stop_token const& stop) { run(stop, agenda, world); })
{}

void AgendaThread::run(std::stop_token const& stop, Agenda& agenda, std::recursive_mutex& world)
{
    name_this_thread("realm-residents");
    std::unique_lock lock(world);
    while (!stop.stop_requested()) {
        agenda.act();
        auto const next = agenda.next_due();
        // A wake-up that leaves the earliest time unchanged goes back to waiting.
        agenda_changed_.wait_until(lock, stop, next.value_or(Instant::max()),
                                   [&] { return agenda.next_due() != next; });
    }
}

} // namespace realm
