/*
 * Hands commands to the worker and keeps track of lines that were or weren't sent. `send_whisper`
 * goes through `send`, so it also fails in a preview, which has no worker.
 */
#include "app/state/product_session.h"

#include "system/unicode.h"

#include <fmt/core.h>

namespace app {

bool ProductSession::send(SessionCommand command) const
{
    return worker && worker->commands.send(std::move(command));
}

bool ProductSession::send_whisper(std::string_view message)
{
    if (!social.selected || !status.connected() || message.empty())
        return false;
    auto const& peer = social.selected->peer;
    if (!send({SessionCommand::Whisper{peer.name, std::string(message), peer.target, social.selected->id}}))
        return false;
    // Noted only after the worker's queue has taken the whisper, so a failed send leaves no entry
    // in the conversation.
    social.selected->unlisted.emplace(message);
    return true;
}

void ProductSession::report_unsent(std::string_view line, std::string_view audience)
{
    // Gives "Not sent to General: hi", or "Not sent: hi" without an audience.
    if (auto const text = unicode::trim(line); !text.empty())
        unsent.push_back(fmt::format("Not sent{}{}: {}", audience.empty() ? "" : " to ", audience, text));
}

void ProductSession::forget_lines()
{
    // Both are now equal and the pause ends, so `can_chat` returns true until one of them changes.
    picked = shown = {};
    composer_paused = false;
    unsent.clear();
}

} // namespace app
