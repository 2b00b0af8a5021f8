/*
 * Finds lobby links in a chat line and prints what the presence data knows about each game. Both
 * the output and the optional request to the service depend on environment variables. Failures are
 * only printed and never reach the caller.
 */
#include "core/games/sc2/chat/lobby.h"

#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/presence.h"
#include "core/games/sc2/native/requests.h"
#include "system/decimal.h"
#include "system/trace.h"

namespace sc2::chat {
namespace {

void probe_lobby(Link& link, GameInfo const& game)
{
    trace_to_console(fmt::format(
        "lobby probe -> S2Master/{} for {}; the reply routes nowhere yet, so this session ends when it lands",
        request_route::s2master_probe.command, game.advert));
    if (auto const sent = link.send(native::encode_s2master_probe(game.label, game.epoch, game.advert)); !sent)
        trace_to_console("lobby probe -> request failed: " + sent.error().to_string());
}

} // namespace

std::vector<std::uint32_t> lobby::parse_link_numbers(std::string_view text)
{
    constexpr std::string_view opening = "lobbyLink(";
    std::vector<std::uint32_t> ids;
    // Each round cuts the text after the opening, so `start` always refers to the shortened view
    // and the loop moves forward.
    for (auto start = text.find(opening); start != text.npos; start = text.find(opening)) {
        text.remove_prefix(start + opening.size());
        auto const comma = text.find(',');
        // For "lobbyLink(123,x)" the rest is "123,x)", the comma is at 3 and the id is 123. A link
        // without a comma or with another kind of number is skipped.
        if (auto const id =
                comma == text.npos ? std::nullopt : strings::parse_decimal<std::uint32_t>(text.substr(0, comma)))
            ids.push_back(*id);
    }
    return ids;
}

void scan_lobby_links(Link& link, PresenceStore const& presence, std::string_view line)
{
    // The probe variable has no effect without this one.
    if (!link.environment.has("OMBRIVANTEL_LOBBY_TRACE"))
        return;
    for (auto const id : lobby::parse_link_numbers(line)) {
        auto const game = presence.find_game(id);
        if (!game) {
            trace_to_console(
                fmt::format("lobbyLink {} -> no server known yet (nobody visible is in a joinable game)", id));
            continue;
        }
        trace_to_console(
            fmt::format("lobbyLink {} -> label={} epoch={} advert={}", id, game->label, game->epoch, game->advert));
        if (link.environment.has("OMBRIVANTEL_LOBBY_PROBE"))
            probe_lobby(link, *game);
    }
}

} // namespace sc2::chat
