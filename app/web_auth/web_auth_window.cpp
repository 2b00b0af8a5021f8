#include "app/web_auth/web_auth_window.h"

#include "core/secret.h"
#include "system/folders.h"
#include "system/net/stream.h"

namespace app {
namespace {

using session::WebSignInReply;

WebSignInReply cancelled()
{
    return fail(CoreError::Authentication, "Battle.net authentication was cancelled");
}

WebSignInReply window_failed(std::string_view cause)
{
    return fail(CoreError::Authentication, "Battle.net authentication window failed: {}", cause);
}

/// Parses the line that the sign-in program prints. `web_sign_in/main.cpp` describes its format.
WebSignInReply understand(std::string_view line)
{
    auto const word = line.substr(0, line.find(' '));
    auto const rest = line.substr(std::min(word.size() + 1, line.size()));
    if (word == "ticket")
        return make_secret(as_bytes(rest));
    if (word == "cancelled")
        return cancelled();
    if (word == "failed")
        return fail(CoreError::Authentication, std::string(rest));
    return window_failed("its answer is not understood");
}

WebSignInReply await_outcome(Process& program)
{
    auto line = program.read_line(net::forever);
    if (!line)
        return window_failed("it ended without an answer");
    auto outcome = understand(*line);
    wipe(*line);
    return outcome;
}

} // namespace

Command sign_in_program()
{
    return {.program = folders::executable().replace_filename("ombrivantel-sign-in")};
}

WebAuthWindow::WebAuthWindow(session::WebSignInRequest request, Command program) : pending_(std::move(request.reply))
{
    program.input = fmt::format("{}\n{}\n", request.fresh_sign_in ? "fresh" : "usual", request.start_url.to_string());
    program.output = Command::Output::Piped;
    auto started = Process::start(program);
    if (!started) {
        answer(window_failed(started.error().within(program.program.string()).text));
        return;
    }
    program_ = *std::move(started);
    listener_ = std::jthread([this] { answer(await_outcome(*program_)); });
}

WebAuthWindow::~WebAuthWindow()
{
    cancel();
}

void WebAuthWindow::cancel()
{
    answer(cancelled());
    // Killing the program loses nothing: the browser engine's own process stores cookies as they arrive.
    if (program_)
        program_->kill();
}

void WebAuthWindow::answer(WebSignInReply reply)
{
    std::scoped_lock const lock(mutex_);
    if (auto pending = std::exchange(pending_, std::nullopt))
        std::move(*pending).send(std::move(reply));
}

} // namespace app
