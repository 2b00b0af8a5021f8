#include "app/chat/composed_line.h"

#include "system/strings.h"
#include "system/unicode.h"

#include <fmt/core.h>

namespace app {
namespace {

constexpr std::string_view naming_commands[] = {"/join", "/j", "/w", "/p"};
/// No channel's own key begins so.
constexpr std::string_view join_mark = "/join ";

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
    return std::ranges::count(naming_commands, first_word(line)) > 0;
}

bool lacks_its_message(std::string_view line)
{
    return first_word(line) == "/w" && unicode::split_white_space(line).size() < 3;
}

std::size_t command_behind(std::string_view line)
{
    // What has a dot within is the address of a page.
    for (auto const word : unicode::split_white_space(line))
        if (auto const slash = word.rfind('/');
            slash != 0 && slash != word.npos && word.find('.') >= slash - 1 && names_its_audience(word.substr(slash)))
            return word.data() + slash - line.data();
    return line.npos;
}

bool has_command_within(std::string_view line)
{
    return std::ranges::any_of(unicode::split_white_space(line), names_its_audience);
}

bool is_draft(TypedLine const& line)
{
    return !line.empty() && !line.stray && !line.entered() && !names_its_audience(line->text());
}

Audience channel_called(std::string_view name)
{
    return {std::string(join_mark) + unicode::to_lower(name), std::string(name)};
}

bool is_asked_for(Audience const& audience)
{
    return audience.key.starts_with(join_mark);
}

std::string text_of_unsent(UnsentLine const& line)
{
    if (line.text.starts_with(not_sent)) // It was told before.
        return line.text;
    auto const to = line.audience.name.empty() ? "" : " to " + line.audience.name;
    return fmt::format("{}{}: {}", not_sent, to, line.text);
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
