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

/// A diagnostic under `OMBRIVANTEL_LOBBY_TRACE`: tells on which server each linked lobby is, and under
/// `OMBRIVANTEL_LOBBY_PROBE` asks the service about it as well.
void scan_lobby_links(Link&, PresenceStore const&, std::string_view line);

} // namespace sc2::chat
