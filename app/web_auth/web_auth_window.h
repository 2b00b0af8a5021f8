#pragma once

#include "core/session/web_sign_in.h"
#include "system/process.h"

#include <mutex>
#include <optional>
#include <thread>

namespace app {

/// The program that shows the sign-in page: "ombrivantel-sign-in" beside the client.
Command sign_in_program();

/// The window in which the user signs in on the web. It belongs to a program of its own, so that the client carries no
/// browser engine while it chats. The request is answered exactly once, however the window ends.
class WebAuthWindow {
public:
    /// Never fails towards the caller: a window that can't open answers the request with the reason.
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
