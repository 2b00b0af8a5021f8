#include "app/chat/composed_line.h"

#include "system/strings.h"
#include "system/unicode.h"

namespace app {
namespace {

/// In small letters.
std::string first_word(std::string_view line)
{
    auto const words = unicode::split_white_space(line);
    return words.empty() ? "" : strings::ascii_lower(words.front());
}

} // namespace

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
    auto const command = first_word(line);
    return command == "/join" || command == "/j" || command == "/w" || command == "/p";
}

bool is_said(std::string_view line)
{
    return !line.starts_with('/') || first_word(line) == "/me";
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
