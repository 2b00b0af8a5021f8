#pragma once

#include "system/channel.h"

#include <cstdint>
#include <string>
#include <variant>

namespace updater {

/// A report of the update engine: `events.send({UpdateEvent::Ready{}})`.
struct UpdateEvent {
    struct Checking {};
    struct Available {
        std::string version; ///< The display version, such as "0.1.38".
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
    /// Never sent, since the engine has ended by the time the update is installed. The update dialog understands the
    /// event.
    struct Installed {};
    struct NotFound {
        std::string message;
    };
    struct Error {
        std::string message;
    };
    /// The engine is idle again, after a dismissal or a cancelled step.
    struct Dismissed {};
    /// The command changed nothing, because an update is already under way.
    struct Focus {};
    /// The update agent is ready and waits for the client to end.
    struct QuitRequested {};

    std::variant<Checking, Available, Downloading, Extracting, Ready, Installing, Installed, NotFound, Error, Dismissed,
                 Focus, QuitRequested>
        what;

    /// A JSON object whose first member is "kind".
    std::string to_json() const;
};

using EventSender = Sender<UpdateEvent>;

/// Sends a progress event whenever a progress bar could show the difference.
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
