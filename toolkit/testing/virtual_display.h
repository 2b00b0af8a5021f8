#pragma once

#include "system/process.h"
#include "system/testing/temporary_folder.h"
#include "system/testing/tools.h"
#include "toolkit/color.h"
#include "toolkit/geometry.h"

#include <functional>

namespace toolkit {

/// A desktop of its own for one test: an X server on a free display number, a window manager, a session bus and,
/// if asked for, an input method. Keys and clicks are real ones. What goes wrong throws, which fails the test.
///
///     VirtualDisplay display;
///     Process client = display.start({.program = "…/ombrivantel-app"});
///     auto const window = display.window("Ombrivantel");
///     display.click(window, {600, 740});
///     display.type("hello");
///     display.key("Return");
class VirtualDisplay {
public:
    /// IBus on X11 and Fcitx on Wayland, each with its Korean engine. `key("shift+space")` switches it on and off;
    /// Fcitx begins with it on.
    enum class InputMethod { None, Hangul };
    /// What the programs speak. Wayland's windows lie at the corner of a compositor's one window, which the functions
    /// below take for theirs. Such programs have a clipboard of their own.
    enum class Protocol { X11, Wayland };

    struct WindowId {
        std::string number;
    };

    static constexpr Duration patience = hang_limit;

    explicit VirtualDisplay(InputMethod = InputMethod::None, Protocol = Protocol::X11);
    ~VirtualDisplay();

    /// What makes a program use this desktop, with a home folder that is removed afterwards.
    Environment::Variables const& environment() const { return environment_; }
    /// The command's own variables win over the display's. Drop the process before the display.
    Process start(Command) const;
    /// Runs a program to its end and answers the lines it printed.
    Result<std::vector<std::string>> run(Path const& program, std::vector<std::string> arguments) const;
    /// Asks again and again until it holds; `what` names it in the failure.
    static void wait_for(std::string_view what, std::function<bool()> const& holds);

    /// Waits until a window with exactly this title is shown, and gives it the keyboard.
    WindowId window(std::string_view title) const;
    bool shows(std::string_view title) const;
    /// On the screen, without a frame.
    Rect bounds(WindowId const&) const;
    void screenshot(WindowId const&, Path const& png) const;
    Color pixel(WindowId const&, Point) const;

    // Points count from the window's corner.
    void move(WindowId const&, Point) const;
    void click(WindowId const&, Point, int clicks = 1) const;
    void right_click(WindowId const&, Point) const;
    /// Downwards for a positive number.
    void wheel(WindowId const&, Point, int notches) const;
    /// The left button, where the pointer is.
    void press() const;
    void release() const;
    void move_by(Point distance) const;

    /// In the names of X: "Return", "ctrl+comma", "alt+F4".
    void key(std::string_view) const;
    void type(std::string_view) const;

    /// Its process id.
    int input_method() const { return input_method_; }

    /// As another program would read and fill it.
    std::string clipboard() const;
    void set_clipboard(std::string_view);

private:
    void start_server();
    void start_bus();
    void start_window_manager();
    void start_compositor();
    void start_ibus();
    void start_fcitx();
    Process& start_service(Path const& program, std::vector<std::string> arguments,
                           Command::Output = Command::Output::Discarded);
    std::vector<std::string> xdotool(std::vector<std::string> arguments) const;
    /// Has the compositor do something with a window. False if there is none.
    bool command_window(std::string_view title, std::string command) const;
    std::optional<WindowId> find(std::string_view title) const;

    TemporaryFolder home_;
    Environment::Variables environment_;
    std::vector<Process> services_;
    std::optional<WindowId> compositor_; ///< Wayland's.
    int input_method_ = 0;
};

} // namespace toolkit
