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

/// Whether its slash begins no command: in the address of a page, in "b/w" for "between", or in "T/P" for two races.
bool owns_slash(std::string_view word, std::size_t slash)
{
    constexpr std::string_view short_forms[] = {"b/w", "h/w", "o/w", "s/w", "p/p", "r/p", "t/p", "z/p"};
    auto const last_part = strings::ascii_lower(word.substr(word.rfind('/', slash - 1) + 1));
    auto const dot = word.find('.');
    bool const is_address = dot < slash && dot + 2 < slash && strings::ascii_lower(word[dot + 1]) >= 'a';
    return is_address || std::ranges::count(short_forms, last_part) > 0;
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
        if (slash == word.npos || &word[slash] == words[0].data() || owns_slash(word, slash))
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
