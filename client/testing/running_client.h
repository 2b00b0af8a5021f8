#pragma once

#include "toolkit/testing/virtual_display.h"

#include <optional>

namespace client {

/// Like the sign-in button and the edges of what is lit or focused, and unlike the dark around them.
bool is_bright_blue(toolkit::Color);

/// The real programs on a desktop of their own: a realm, and the client with a new user's home folder.
/// What goes wrong throws.
class RunningClient {
public:
    using WindowId = toolkit::VirtualDisplay::WindowId;

    static constexpr std::string_view sign_in_title = "Ombrivantel — Battle.net Authentication";
    static constexpr std::string_view viewer_title = "Ombrivantel Protocol Viewer";

    using Protocol = toolkit::VirtualDisplay::Protocol;
    using InputMethod = toolkit::VirtualDisplay::InputMethod;

    /// Starts both. The variables are the client's; if they name a service profile, its realm is the caller's.
    explicit RunningClient(Environment::Variables = {}, Protocol = Protocol::X11, InputMethod = InputMethod::None);
    virtual ~RunningClient() = default;

    toolkit::VirtualDisplay& display() { return display_; }
    /// The main window, which gets the keyboard.
    WindowId window() const { return display_.window("Ombrivantel"); }
    Process& process() { return *client_; }
    Path user_folder() const { return folder_ / "Ombrivantel"; }

    /// Another process of the client, with the same user and desktop.
    Process launch(std::vector<std::string> arguments = {}) const;
    /// Quits by the keyboard and starts again, with an empty trace.
    void restart();
    void kill_realm();
    void start_realm();

    /// Waits until the realm's page can be typed into.
    WindowId sign_in_page() const;
    /// Fills in that page, and waits until the first channel is joined.
    void sign_in(std::string_view name);
    /// From the games list, until the composer has the keyboard.
    void enter_chat();
    /// Types into the composer and presses Enter.
    void say(std::string_view line);
    /// From the menu, by the keyboard.
    WindowId open_viewer();

    /// All that the client has traced since it started.
    std::string trace() const;
    int times_traced(std::string_view text) const;
    void await_trace(std::string_view text, int times = 1) const;
    /// Until that many sign-ins have been made, and the last of them has a channel with its members.
    void await_connection(int times = 1) const;

protected:
    struct Unstarted {};

    /// Starts the realm alone. Each start of the client will be one of `program`.
    RunningClient(Unstarted, Environment::Variables, Path program, Protocol = Protocol::X11,
                  InputMethod = InputMethod::None);

    void start();
    /// By the keyboard, and until the client has ended.
    virtual void quit();
    /// Of the realm that was started here.
    Path realm_folder() const { return folder_ / "realm"; }

private:
    toolkit::VirtualDisplay display_;
    TemporaryFolder folder_;
    Environment::Variables variables_;
    Path program_;
    std::optional<Process> realm_;
    std::optional<Process> client_;
};

} // namespace client
