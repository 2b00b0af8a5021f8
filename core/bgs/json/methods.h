#pragma once
#include "core/bgs/methods.h"

namespace bgs::json {

struct Procedure : Method {
    /// For errors.
    std::string_view name;
};

namespace service {
constexpr std::uint32_t connection = 0x65446991;
constexpr std::uint32_t authentication = 0xC02F8216;
constexpr std::uint32_t authentication_listener = 0x9DA8116B;
constexpr std::uint32_t game_utilities = 0x5DBB51C2;
} // namespace service

namespace method {
// Called by the client.
constexpr Procedure connect{{service::connection, 1}, "ConnectionService.Connect"};
constexpr Procedure logon{{service::authentication, 1}, "Logon"};
constexpr Procedure verify_auth_token{{service::authentication, 2}, "VerifyAuthToken"};
constexpr Procedure generate_auth_token{{service::authentication, 3}, "GenerateAuthToken"};
constexpr Procedure process_task{{service::game_utilities, 1}, "GameUtilities.ProcessTask"};

// Called by the server.
constexpr Method on_logon_complete{service::authentication_listener, 1};
constexpr Method on_logon_queue_update{service::authentication_listener, 2};
constexpr Method on_logon_queue_end{service::authentication_listener, 3};
constexpr Method on_external_challenge{service::authentication_listener, 4};
} // namespace method

/// The message types with which `process_task` hands a game off to its classic service.
constexpr std::string_view connect_request_type = "classic.protocol.v1.aurora.ConnectToServerRequest";
constexpr std::string_view connect_response_type = "classic.protocol.v1.aurora.ConnectToServerResponse";

} // namespace bgs::json
