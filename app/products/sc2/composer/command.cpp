/*
 * Finds slash commands and "@" mentions in a line of text. Everything rests on `word_ranges`,
 * which gives the byte offsets of the words. A command at the start claims the whole line, so
 * mentions are considered only in lines without one.
 */
#include "app/products/sc2/composer/command.h"

#include "system/strings.h"
#include "system/unicode.h"

namespace app::composer {
namespace {

struct Command {
    std::string_view word;
    ComposerTokenKind kind;
};

constexpr Command commands[] = {
    {"/join", ComposerTokenKind::Join},
    {"/w", ComposerTokenKind::Whisper},
    {"/p", ComposerTokenKind::Party},
};

constexpr char mention_sign = '@';

} // namespace

std::string_view command_word(ComposerTokenKind kind)
{
    for (auto const& command : commands)
        if (command.kind == kind)
            return command.word;
    return {};
}

// The leading "/" guarantees at least one word, so `front` is valid. The whole word must match:
// "/pa" is not "/p". The span covers the full text, including trailing white space.
std::optional<ComposerToken> parse_slash_command(std::string_view text)
{
    if (!text.starts_with('/'))
        return std::nullopt;
    auto const marker = word_ranges(text).front();
    for (auto const& [word, kind] : commands)
        if (strings::equal_ignoring_ascii_case(marker.of(text), word))
            return ComposerToken{kind, std::string(unicode::trim(text.substr(marker.end))), marker, {0, text.size()}};
    return std::nullopt;
}

std::optional<ComposerToken> token_at_cursor(std::string_view text, std::size_t cursor)
{
    if (auto command = parse_slash_command(text))
        return command;
    // A cursor inside a multi-byte character moves back to its start. In "@a", U+3000, "b", cursor
    // 4 becomes 2 and still touches "@a".
    cursor = unicode::floor_boundary(text, cursor);
    // Both ends count, so a cursor right behind the last character still belongs to the word.
    for (auto const word : word_ranges(text))
        if (word.start <= cursor && cursor <= word.end && text[word.start] == mention_sign)
            return ComposerToken{
                ComposerTokenKind::Mention, std::string(word.of(text).substr(1)), {word.start, word.start + 1}, word};
    return std::nullopt;
}

std::vector<ByteRange> mentions(std::string_view text)
{
    auto words = word_ranges(text);
    std::erase_if(words,
                  [text](ByteRange word) { return text[word.start] != mention_sign || word.of(text).size() < 2; });
    return words;
}

std::vector<ByteRange> word_ranges(std::string_view text)
{
    std::vector<ByteRange> ranges;
    for (auto const word : unicode::split_white_space(text)) {
        // The pieces are views into `text`, so the pointer difference is a byte offset.
        auto const start = static_cast<std::size_t>(word.data() - text.data());
        ranges.push_back({start, start + word.size()});
    }
    return ranges;
}

} // namespace app::composer
