#pragma once

#include "ui/foundation/text_offsets.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace app {

using ui::ByteRange;

enum class ComposerTokenKind : std::uint8_t { Join, Whisper, Mention, Party };

/// A slash command, or a word that begins with "@".
struct ComposerToken {
    ComposerTokenKind kind;
    std::string argument; ///< The text after the marker, trimmed.
    ByteRange marker;     ///< The command word, or the "@".
    ByteRange span;       ///< The whole text for a command, the word for a mention.

    bool operator==(ComposerToken const&) const = default;
};

namespace composer {

/// Returns "/join", "/w" or "/p"; empty for a mention.
std::string_view command_word(ComposerTokenKind);

/// Returns the command at the very beginning of the text. No white space may precede the command.
std::optional<ComposerToken> parse_slash_command(std::string_view text);

/// Returns the command that the text begins with, or else the mention at the cursor.
std::optional<ComposerToken> token_at_cursor(std::string_view text, std::size_t cursor);

/// Returns every word that consists of "@" and at least one more character.
std::vector<ByteRange> mentions(std::string_view text);

/// Returns the words of the text, separated by white space.
std::vector<ByteRange> word_ranges(std::string_view text);

} // namespace composer
} // namespace app
