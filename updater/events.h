#pragma once

#include "system/channel.h"

#include <cstdint>
#include <string>
#include <variant>

namespace updater {

/// What the engine reports: `events.send({UpdateEvent::Ready{}})`.
struct UpdateEvent {
    struct Checking {};
    struct Available {
        std::string version; ///< As people see it.
        std::string title;
        std::string notes;
        std::string notes_format;
        std::uint64_t size = 0;
    };
    struct Downloading {
        double progress = 0; ///< From 0 to 1.
    };
    struct Extracting {
        double progress = 0;
    };
    struct Ready {};
    struct Installing {};
    /// The dialog knows it; this engine has ended by then.
    struct Installed {};
    struct NotFound {
        std::string message;
    };
    struct Error {
        std::string message;
    };
    /// The engine is idle again, after a dismissal or a step that was cancelled.
    struct Dismissed {};
    /// The command changed nothing, since an update is under way already.
    struct Focus {};
    /// The agent waits for the client to end.
    struct QuitRequested {};

    std::variant<Checking, Available, Downloading, Extracting, Ready, Installing, Installed, NotFound, Error, Dismissed,
                 Focus, QuitRequested>
        what;

    /// One object, whose first member is "kind".
    std::string to_json() const;
};

using EventSender = Sender<UpdateEvent>;

/// Reports how far a step has come, whenever a bar could show the difference.
template <class Event>
class ProgressReporter {
public:
    explicit ProgressReporter(EventSender const& events) : events_(events) {}

    void operator()(std::uint64_t done, std::uint64_t total)
    {
        auto const progress = std::min(1.0, static_cast<double>(done) / std::max(static_cast<double>(total), 1.0));
        auto const step = static_cast<int>(progress * steps);
        if (std::exchange(reported_step_, step) != step)
            events_.send({Event{progress}});
    }

    void finish() { (*this)(1, 1); }

private:
    static constexpr int steps = 1000;

    EventSender const& events_;
    int reported_step_ = -1;
};

} // namespace updater
