#pragma once

#include "system/result.h"
#include "toolkit/task.h"

namespace toolkit {

class Scene;

/// Shows one scene in a window of the display. In a test, the host shows nothing.
class WindowHost {
public:
    virtual ~WindowHost() = default;

    virtual void schedule_frame() = 0;
    virtual void activate() = 0;
    virtual bool active() const = 0;
    virtual void minimize() = 0;
    virtual void toggle_maximized() = 0;
    virtual bool maximized() const = 0;
    virtual void reset_input_method() = 0;
};

/// Everything that the toolkit needs from the platform. Each platform implements this interface.
class Desktop {
public:
    virtual ~Desktop() = default;

    virtual Instant now() const = 0;
    virtual std::unique_ptr<WindowHost> host(Scene&) = 0;
    /// Called when all windows have closed.
    virtual void quit() = 0;
    /// Runs `work` on another thread. Returns false if there is none; the caller then runs `work` at once.
    virtual bool start_in_background(std::function<void()> work) = 0;

    virtual void read_clipboard(std::function<void(std::string)> receive) = 0;
    virtual void write_clipboard(std::string const&) = 0;
    virtual Result<void> open_address(std::string const&) = 0;
    virtual void accept_activation(std::string const& token) = 0;
};

} // namespace toolkit
