#include "app/chat/composed_line.h"

#include "system/strings.h"
#include "system/unicode.h"

namespace app {

std::optional<std::string_view> channel_to_join(std::string_view line)
{
    auto const words = unicode::split_white_space(line);
    if (words.size() < 2)
        return std::nullopt;
    auto const command = strings::ascii_lower(words.front());
    if (command != "/join" && command != "/j")
        return std::nullopt;
    return unicode::trim(line.substr(command.size()));
}

bool names_its_audience(std::string_view line)
{
    auto const words = unicode::split_white_space(line);
    auto const command = words.empty() ? "" : strings::ascii_lower(words.front());
    return command == "/join" || command == "/j" || command == "/w" || command == "/p";
}

bool send_composed(ProductSession const& session, ChatInputs& inputs, SessionCommand command)
{
    // A worker without a session would take the command, and drop it.
    if (!session.status.connected() || !session.send(std::move(command)))
        return false;
    inputs.composer->clear();
    return true;
}

} // namespace app
