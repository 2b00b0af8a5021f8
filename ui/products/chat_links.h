#pragma once

#include "ui/foundation/text_selection.h"

#include <vector>

namespace ui {

/// A link to a game lobby. `range` covers its label in `LobbyText::text`.
struct LobbyLink {
    ByteRange range;
    uint32_t id = 0;

    bool operator==(LobbyLink const&) const = default;
};

struct LobbyText {
    std::string text;
    std::vector<LobbyLink> links;
};

/// Replaces each "lobbyLink(42,Label)" that the game wrote into a message with its label, unless the link is malformed.
LobbyText lobby_links(std::string_view message);

/// The http and https addresses in a text, "www." ones included, without the punctuation of the sentence around them.
std::vector<TextLink> web_links(std::string_view text);

} // namespace ui
