#pragma once
#include "core/games/sc2/native/stream.h"
#include "system/random.h"
#include "system/secret.h"

#include <functional>

class ServiceProfile;

namespace bgs {
struct NativeHandoff;
}

namespace sc2 {

struct LogonConstants;

struct NativeSignIn {
    /// Protected in both directions.
    NativeClient client;
    SecretBytes session_key;
    bool use_s3_depot = false;
};

} // namespace sc2

namespace sc2::native {

/// Connects to the server named in the hand-off, closes the front-door connection, and resumes the session on the new
/// connection. The timeout applies to each connection attempt, each send and each awaited record.
CoreResult<NativeSignIn> sign_in(NativeProtocol const&, ServiceProfile const&, bgs::NativeHandoff const&,
                                 std::function<CoreResult<>()> const& close_front_door, Duration timeout,
                                 Random& = secure_random());

/// Returns the region of the game account. Fails if the logon response contradicts the rest of the hand-off.
CoreResult<std::uint8_t> check_front_logon_response(NativeProtocol const&, bgs::NativeHandoff const&);

/// The part of `sign_in` after connecting: client and server authenticate each other, then transport protection starts.
CoreResult<NativeSignIn> resume_session(NativeClient, LogonConstants const&, bgs::NativeHandoff const&,
                                        std::uint8_t game_account_region, Random&);

} // namespace sc2::native
