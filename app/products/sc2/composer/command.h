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
    std::string argument; ///< What follows the marker, trimmed.
    ByteRange marker;     ///< The command word, or the "@".
    ByteRange span;       ///< The whole text for a command, the word for a mention.

    bool operator==(ComposerToken const&) const = default;
};

namespace composer {

/// "/join", "/w" or "/p"; nothing for a mention.
std::string_view command_word(ComposerTokenKind);

/// The command that the text begins with, at its very first byte.
std::optional<ComposerToken> parse_slash_command(std::string_view text);

/// The text's command, or else the mention that the cursor touches.
std::optional<ComposerToken> token_at_cursor(std::string_view text, std::size_t cursor);

/// Every word made of "@" and at least one more character.
std::vector<ByteRange> mentions(std::string_view text);

/// The stretches between white space.
std::vector<ByteRange> word_ranges(std::string_view text);

} // namespace composer
} // namespace app
