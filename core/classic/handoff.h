#pragma once
#include "core/classic/game.h"
#include "system/secret.h"

namespace classic {

/// The classic service to which the front door hands a game off, and the ticket for it.
struct ClassicHandoff {
    std::string host;
    std::uint16_t port = 0;
    /// With the query, which may be a secret.
    std::string path;
    SecretBytes ticket;

    // For traces.
    /// The address as received, without its query and fragment.
    std::string url = {};
    /// The fields of the front door's response: "1:bytes(34), 2:bytes(56)".
    std::string shape = {};
};

/// Fails unless the address is a "wss" URL inside the service's domain, without user info.
CoreResult<ClassicHandoff> check_classic_handoff(ClassicGame const&, std::string_view address, SecretBytes ticket,
                                                 std::string_view service_domain);

/// Whether the host is neither the domain nor below it. Case counts.
bool is_foreign_host(std::string_view host, std::string_view domain);

/// For traces, since the query may be a secret.
inline std::string_view without_query(std::string_view path)
{
    return path.substr(0, path.find('?'));
}

} // namespace classic
