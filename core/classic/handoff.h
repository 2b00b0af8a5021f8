#pragma once
#include "core/classic/game.h"
#include "system/secret.h"

namespace classic {

/// Where the front door sends a game on to, and the ticket to show there.
struct ClassicHandoff {
    std::string host;
    std::uint16_t port = 0;
    /// With the query, which may be a secret.
    std::string path;
    SecretBytes ticket;

    // For traces.
    /// The address as it was named, less its query and fragment.
    std::string url = {};
    /// The fields of the front door's answer: "1:bytes(34), 2:bytes(56)".
    std::string shape = {};
};

/// Refuses any address but a plain "wss" one inside the service's domain.
CoreResult<ClassicHandoff> check_classic_handoff(ClassicGame const&, std::string_view address, SecretBytes ticket,
                                                 std::string_view service_domain);

/// Whether the host is neither the domain nor below it. Case counts.
bool is_foreign_host(std::string_view host, std::string_view domain);

/// A path as a trace may show it.
inline std::string_view without_query(std::string_view path)
{
    return path.substr(0, path.find('?'));
}

} // namespace classic
