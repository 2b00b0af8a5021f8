/*
 * Decides by the first word of the composer's line, in lower case, what the line is, and sends the
 * command made from it.
 */
#include "app/chat/composed_line.h"

#include "system/strings.h"
#include "system/unicode.h"

namespace app {
namespace {

std::string lower_first_word(std::string_view line)
{
    auto const words = unicode::split_white_space(line);
    return words.empty() ? "" : strings::ascii_lower(words.front());
}

} // namespace

std::optional<std::string_view> channel_to_join(std::string_view line)
{
    auto const command = lower_first_word(line);
    // Cuts by the command's length, which fits only if the line has no leading space. "/J Den"
    // gives "Den".
    auto const name = unicode::trim(line.substr(command.size()));
    return (command == "/join" || command == "/j") && !name.empty() ? std::optional(name) : std::nullopt;
}

bool is_chat(std::string_view line)
{
    auto const word = lower_first_word(line);
    return !word.starts_with('/') || word == "/" || word == "/me";
}

bool send_composed(ProductSession const& session, ChatInputs& inputs, SessionCommand command)
{
    // A worker without a session would accept the command but drop it.
    if (!session.status.connected() || !session.send(std::move(command)))
        return false;
    // Cleared after a successful send only, so a line that wasn't sent stays in the composer.
    inputs.composer->clear();
    return true;
}

} // namespace app
