#include "app/chat/composed_line.h"

#include "system/strings.h"
#include "system/unicode.h"

namespace app {
namespace {

constexpr std::string_view addressing[] = {"/join", "/j", "/w", "/p"};

/// In small letters.
std::string first_word(std::string_view line)
{
    auto const words = unicode::split_white_space(line);
    return words.empty() ? "" : strings::ascii_lower(words.front());
}

/// Whether a slash may stand behind it: in the address of a page, in "b/w" for "between", or in "T/P" for two races.
bool takes_slash(std::string_view word)
{
    auto const last = word.empty() ? ' ' : strings::ascii_lower(word.back());
    bool const is_letter = word.size() == 1 || (word.size() > 1 && word[word.size() - 2] == '/');
    bool const is_address = word.find('.') != word.npos && word.find("..") == word.npos && last >= 'a' && last <= 'z';
    return is_address || (is_letter && std::string_view("bhnoprstz").find(last) != std::string_view::npos);
}

} // namespace

std::optional<std::string_view> channel_to_join(std::string_view line)
{
    auto const command = first_word(line);
    auto const name = unicode::trim(line.substr(command.size()));
    return (command == "/join" || command == "/j") && !name.empty() ? std::optional(name) : std::nullopt;
}

bool names_its_audience(std::string_view line)
{
    auto const within = command_within(line);
    return std::ranges::count(addressing, first_word(line)) > 0 || (!within.empty() && within.data()[-1] != ' ');
}

bool lacks_its_message(std::string_view line)
{
    return first_word(line) == "/w" && unicode::split_white_space(line).size() < 3;
}

std::string_view command_within(std::string_view line)
{
    // "/w me" invites others, and a last "/j" stands for a joke.
    auto const words = unicode::split_white_space(line);
    for (auto const word : words) {
        auto const slash = word.starts_with('/') ? 0 : word.rfind('/');
        if (slash == word.npos || &word[slash] == words[0].data() || takes_slash(word.substr(0, slash)))
            continue;
        auto const command = line.substr(&word[slash] - line.data());
        auto const words_of_it = strings::ascii_lower(command) + ' ';
        if (std::ranges::count(addressing, first_word(command)) > 0 && !words_of_it.starts_with("/w me ") &&
            words_of_it != "/j ")
            return command;
    }
    return {};
}

bool is_draft(TypedLine const& line)
{
    return !line.empty() && !line.stray && !line.entered() && !names_its_audience(line->text());
}

Audience channel_called(std::string_view name)
{
    // No channel's own key begins so.
    return {"/join " + unicode::to_lower(name), std::string(name)};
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
