#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace sc2 {
class PresenceStore;
}

namespace sc2::chat {

struct Link;

namespace lobby {

/// The ids of the lobbies that a line links to, as in "lobbyLink(123,…)".
std::vector<std::uint32_t> parse_link_numbers(std::string_view text);

} // namespace lobby

/// Diagnostics: with `OMBRIVANTEL_LOBBY_TRACE`, prints the server of each linked lobby. With `OMBRIVANTEL_LOBBY_PROBE`
/// as well, asks the service about the lobby.
void scan_lobby_links(Link&, PresenceStore const&, std::string_view line);

} // namespace sc2::chat
