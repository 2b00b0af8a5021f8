#pragma once

#include "system/clock.h"
#include "toolkit/element.h"

namespace toolkit {

/// A window on the screen, or in a test. It lives until its `closed` function has returned.
class Window {
public:
    /// The instant of the frame being built; between frames, the current time.
    virtual Instant now() const = 0;
    virtual Rect viewport() const = 0;
    virtual bool maximized() const = 0;
    /// Whether the window receives keyboard input.
    virtual bool active() const = 0;

    virtual void focus(FocusHandle) = 0;
    virtual FocusHandle focused() const = 0;
    /// When the user last moved the pointer or turned the wheel.
    virtual Instant last_pointed() const = 0;

    /// Asks for a frame; while a frame is being built, for the next one. A minimised window draws no frames, so
    /// anything that must happen on time belongs in a task.
    virtual void request_frame() = 0;
    /// Registers the handler of an action that no element handles, for as long as the window lives.
    virtual void on_action(std::string_view action, std::function<void()>) = 0;
    /// Opens the application's menus with their corner at this point.
    virtual void show_menus(Point) = 0;
    virtual void activate() = 0;
    /// Takes effect once the running listener or task has returned.
    virtual void close() = 0;

protected:
    ~Window() = default;
};

/// Builds a frame. The element it returns is given the whole window unless it has a size of its own.
using View = std::function<Element(Window&)>;

enum class TitleBar : uint8_t { Own, System };

struct WindowOptions {
    std::string title;
    Size size{800, 600};
    Size min_size;
    TitleBar title_bar = TitleBar::Own; ///< for `Own`, the view marks the parts with `Element::area`
    std::function<void()> closed;
};

/// The view is first called after `open_window` has returned, and is destroyed with the window.
Window& open_window(WindowOptions, View);

/// The window whose frame is being built or whose listener is running.
Window& current_window();

/// Asks every window for a frame.
void request_frame();

} // namespace toolkit
