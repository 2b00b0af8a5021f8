/*
 * Names each remote procedure by the hash of its service and a number within that service.
 * Requests are sent with these constants, and incoming callbacks are matched by comparing a
 * header's `Method` with them. Both sides call procedures, so the constants are grouped by caller.
 */
#pragma once
#include "system/fnv.h"

#include <cstdint>
#include <string_view>

namespace bgs {

/// The `service_id` that marks a message as a response.
constexpr std::uint32_t response_service_id = 254;

/// Identifies a remote procedure.
struct Method {
    std::uint32_t service_hash = 0;
    std::uint32_t method_id = 0;

    // Both fields have to match, because numbers repeat across services: 3 is `echo` in one and
    // `on_external_challenge` in another.
    bool operator==(Method const&) const = default;
};

/// A service is identified by the 32-bit FNV-1a hash of its full name.
consteval std::uint32_t hash_of_service(std::string_view name)
{
    // Evaluated at compile time, so matching a message compares integers and not names.
    return fnv1a(name);
}

namespace service {
constexpr auto connection = hash_of_service("bnet.protocol.connection.ConnectionService");
// Hashes to 0x0decfc01, which the sign-in test expects on the wire in little-endian order, as
// 01fcec0d.
constexpr auto authentication = hash_of_service("bnet.protocol.authentication.AuthenticationServer");
// The service that the client offers and the server calls; the one above is the reverse.
constexpr auto authentication_listener = hash_of_service("bnet.protocol.authentication.AuthenticationClient");
constexpr auto challenge = hash_of_service("bnet.protocol.challenge.ChallengeNotify");
constexpr auto account = hash_of_service("bnet.protocol.account.AccountService");
constexpr auto game_utilities = hash_of_service("bnet.protocol.game_utilities.GameUtilities");
} // namespace service

namespace method {
// Called by the client.
constexpr Method connect{service::connection, 1};
constexpr Method logon{service::authentication, 1};
constexpr Method verify_web_credentials{service::authentication, 7};
constexpr Method generate_web_credentials{service::authentication, 8};
constexpr Method get_account_state{service::account, 30};
constexpr Method process_client_request{service::game_utilities, 1};

// Called by the server.
constexpr Method echo{service::connection, 3};
constexpr Method on_external_challenge{service::challenge, 3};
constexpr Method on_external_challenge_result{service::challenge, 4};
constexpr Method on_logon_complete{service::authentication_listener, 5};
constexpr Method on_logon_update{service::authentication_listener, 10};
// The sign-in accepts this callback but does nothing with it.
constexpr Method on_version_info_updated{service::authentication_listener, 11};
constexpr Method on_logon_queue_update{service::authentication_listener, 12};
constexpr Method on_logon_queue_end{service::authentication_listener, 13};
constexpr Method on_game_account_selected{service::authentication_listener, 14};
} // namespace method

} // namespace bgs
