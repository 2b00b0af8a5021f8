#pragma once

#include "system/process.h"
#include "system/testing/temporary_folder.h"
#include "system/testing/tools.h"
#include "toolkit/color.h"
#include "toolkit/geometry.h"

#include <functional>

namespace toolkit {

/// A separate desktop for one test: an X server on a free display number, a window manager, a session bus and, if asked
/// for, an input method. Keys and clicks are real. Errors throw, which fails the test.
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
    /// The display protocol of the programs. With Wayland, their windows are at the corner of the compositor's single
    /// X11 window, whose `WindowId` stands for each of them. Wayland programs have a separate clipboard.
    enum class Protocol { X11, Wayland };

    struct WindowId {
        std::string number;
    };

    static constexpr Duration patience = hang_limit;

    explicit VirtualDisplay(InputMethod = InputMethod::None, Protocol = Protocol::X11);
    ~VirtualDisplay();

    /// The variables that make a program use this desktop and a temporary home folder.
    Environment::Variables const& environment() const { return environment_; }
    /// The command's own variables win over the display's. Destroy the process before the display.
    Process start(Command) const;
    /// Runs a program to its end and returns the lines it printed.
    Result<std::vector<std::string>> run(Path const& program, std::vector<std::string> arguments) const;
    /// Waits until `holds` returns true; `what` names the condition in the failure.
    static void wait_for(std::string_view what, std::function<bool()> const& holds);

    /// Waits until a window with exactly this title is shown, and gives it the keyboard.
    WindowId window(std::string_view title) const;
    bool shows(std::string_view title) const;
    /// The window's position on the screen and its size, without the frame.
    Rect bounds(WindowId const&) const;
    void screenshot(WindowId const&, Path const& png) const;
    Color pixel(WindowId const&, Point) const;

    // Points are relative to the window's upper left corner.
    void move(WindowId const&, Point) const;
    void click(WindowId const&, Point, int clicks = 1) const;
    /// A positive number scrolls down.
    void wheel(WindowId const&, Point, int notches) const;
    /// Presses the left button at the position of the pointer.
    void press() const;
    void release() const;
    void move_by(Point distance) const;

    /// Presses and releases keys, given by their X11 names: "Return", "ctrl+comma", "alt+F4".
    void key(std::string_view) const;
    void type(std::string_view) const;

    /// The process id of the input method.
    int input_method() const { return input_method_; }

    /// Reads the clipboard as another program would.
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
    /// Runs a command of the compositor on a window. Returns false if there is no such window.
    bool command_window(std::string_view title, std::string command) const;
    std::optional<WindowId> find(std::string_view title) const;

    TemporaryFolder home_;
    Environment::Variables environment_;
    std::vector<Process> services_;
    std::optional<WindowId> compositor_; ///< the compositor's single window; none on X11
    int input_method_ = 0;
};

} // namespace toolkit
