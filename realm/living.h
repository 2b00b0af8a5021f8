#pragma once
#include "realm/agenda.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace realm {

/// Keeps a world still for as long as it lives: `world.stage()->say(kestrel, general, "hi")`. A thread may hold
/// several at once.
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

/// A thread that does an agenda's deeds when the real clock says so, under the world's lock.
class Living {
public:
    Living(Agenda&, std::recursive_mutex& world);

    /// After another thread has planned something.
    void look_at_agenda() { agenda_changed_.notify_one(); }

private:
    void live(std::stop_token const&, Agenda&, std::recursive_mutex& world);

    std::condition_variable_any agenda_changed_;
    std::jthread thread_;
};

} // namespace realm
