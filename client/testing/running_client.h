#pragma once

#include "toolkit/testing/virtual_display.h"

#include <optional>

namespace client {

/// Matches the sign-in button and the edges of highlighted or focused elements, but not the dark background.
bool is_bright_blue(toolkit::Color);

/// The real programs on a virtual display: a realm, and the client with the home folder of a new user. Throws on any
/// failure.
class RunningClient {
public:
    using WindowId = toolkit::VirtualDisplay::WindowId;

    static constexpr std::string_view sign_in_title = "Ombrivantel — Battle.net Authentication";
    static constexpr std::string_view viewer_title = "Ombrivantel Protocol Viewer";

    using Protocol = toolkit::VirtualDisplay::Protocol;
    using InputMethod = toolkit::VirtualDisplay::InputMethod;

    /// Starts the realm and the client. The environment variables are for the client. If they name a service profile,
    /// no realm is started, since the caller has one.
    explicit RunningClient(Environment::Variables = {}, Protocol = Protocol::X11, InputMethod = InputMethod::None);
    virtual ~RunningClient() = default;

    toolkit::VirtualDisplay& display() { return display_; }
    /// Waits for the main window and gives it the focus.
    WindowId window() const { return display_.window("Ombrivantel"); }
    Process& process() { return *client_; }
    Path user_folder() const { return folder_ / "Ombrivantel"; }

    /// Starts another process of the client, with the same user and display.
    Process launch(std::vector<std::string> arguments = {}) const;
    /// Quits by the keyboard and starts again, with an empty trace.
    void restart();
    void kill_realm();
    void start_realm();

    /// Waits until the sign-in page takes input.
    WindowId sign_in_page() const;
    /// Fills in the sign-in page, and waits until the first channel is joined.
    void sign_in(std::string_view name);
    /// Enters the chat from the games list, and waits until the composer has the focus.
    void enter_chat();
    /// Types into the composer and presses Enter.
    void say(std::string_view line);
    /// Opens the protocol viewer from the menu, by the keyboard.
    WindowId open_viewer();

    /// The trace of the client since its last start.
    std::string trace() const;
    int times_traced(std::string_view text) const;
    void await_trace(std::string_view text, int times = 1) const;
    /// Waits until the client has signed in that many times and has then received the members of a channel.
    void await_connection(int times = 1) const;

protected:
    struct Unstarted {};

    /// Starts only the realm. `start` and `launch` will run `program` as the client.
    RunningClient(Unstarted, Environment::Variables, Path program, Protocol = Protocol::X11,
                  InputMethod = InputMethod::None);

    void start();
    /// Quits the client by the keyboard, and waits until it has ended.
    virtual void quit();
    /// The folder of the realm that this object has started.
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
