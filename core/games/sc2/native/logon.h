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

/// Connects to the server that the hand-off names, closes the front door behind it, and resumes the session there.
/// The time-out holds for each attempt to connect, each send and each awaited record.
CoreResult<NativeSignIn> sign_in(NativeProtocol const&, ServiceProfile const&, bgs::NativeHandoff const&,
                                 std::function<CoreResult<>()> const& close_front_door, Duration timeout,
                                 Random& = secure_random());

/// Gives the region of the game account, if the hand-off's logon response agrees with the rest of it.
CoreResult<std::uint8_t> check_front_logon_response(NativeProtocol const&, bgs::NativeHandoff const&);

/// The conversation of `sign_in` on a connection that stands: both sides prove themselves, then protection goes on.
CoreResult<NativeSignIn> resume_session(NativeClient, LogonConstants const&, bgs::NativeHandoff const&,
                                        std::uint8_t game_account_region, Random&);

} // namespace sc2::native
