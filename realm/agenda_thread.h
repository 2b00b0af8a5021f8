#pragma once
#include "realm/agenda.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace realm {

/// Access to a stage under its world's lock, held for the lifetime of this object: `world.stage()->say(kestrel,
/// general, "hi")`. The lock is recursive.
template <class Stage>
class Held {
public:
    Held(Stage& stage, std::recursive_mutex& mutex) : stage_(stage), lock_(mutex) {}

    Stage& operator*() const { return stage_; }
    Stage* operator->() const { return &stage_; }

private:
    Stage& stage_;
    std::unique_lock<std::recursive_mutex> lock_;
};

/// A thread that runs an agenda's actions when they are due, under the world's lock.
class AgendaThread {
public:
    AgendaThread(Agenda&, std::recursive_mutex& world);

    /// Must be called after another thread has planned an action.
    void wake() { agenda_changed_.notify_one(); }

private:
    void run(std::stop_token const&, Agenda&, std::recursive_mutex& world);

    std::condition_variable_any agenda_changed_;
    std::jthread thread_;
};

} // namespace realm
