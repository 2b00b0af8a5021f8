#pragma once

#include "core/session/web_sign_in.h"
#include "system/process.h"

#include <mutex>
#include <optional>
#include <thread>

namespace app {

/// The program that shows the sign-in page: "ombrivantel-sign-in" beside the client.
Command sign_in_program();

/// The window in which the user signs in on the web. A separate program shows it, so that the client itself
/// needs no browser engine. The request is answered exactly once, however the window ends.
class WebAuthWindow {
public:
    /// If the window can't open, the request is answered with the reason.
    explicit WebAuthWindow(session::WebSignInRequest, Command program = sign_in_program());
    ~WebAuthWindow();

    /// Closes the window. A request that is still open is answered as cancelled.
    void cancel();

private:
    void answer(session::WebSignInReply);

    std::mutex mutex_;
    std::optional<Reply<session::WebSignInReply>> pending_;
    std::optional<Process> program_;
    std::jthread listener_;
};

} // namespace app
