#pragma once
#include "core/error.h"
#include "system/bytes.h"
#include "system/secret.h"

#include <cstdint>
#include <string>

namespace bgs {

/// What the client needs to connect to the StarCraft II native service.
struct NativeHandoff {
    static constexpr std::size_t session_key_size = 64;

    std::string address;
    /// The seed of the native session's keys.
    SecretBytes session_key;
    std::string game_account_name;
    std::string account_mail;
    /// A native logon response, in the native service's own encoding.
    SecretBytes logon_response;
    std::uint8_t account_region = 0;

    /// Reads the body of the response to the hand-off request.
    static CoreResult<NativeHandoff> from_client_response(ByteView body);
};

} // namespace bgs
