#pragma once

#include "app/uplink/identity.h"
#include "system/environment.h"
#include "system/http/client.h"

namespace app {

/// The endpoint from `OMBRIVANTEL_LIVE_ENDPOINT`, or else from the service profile, without trailing slashes. Fails if
/// a token can't be sent there safely. The error is shown to the user.
Result<std::string> live_endpoint(Environment const&, std::string_view from_profile);

struct LiveRequestError {
    enum class Kind {
        Transient,    ///< Worth another try.
        Rejected,     ///< The service doesn't want this request.
        Unauthorized, ///< The service refuses the token. `message` is empty.
        Redirected,
    };

    Kind kind = Kind::Transient;
    std::string message = {};
};

/// The two requests of the Live link's web service. Each blocks, and is shown in the protocol viewer without its token.
struct LiveServiceClient {
    http::Client const& web;
    std::string endpoint;
    Duration timeout;
    std::stop_token stop = {};

    /// The error is shown to the user.
    Result<StoredIdentity> register_feed() const;
    Result<void, LiveRequestError> post_events(SecretBytes const& token, std::string_view batch) const;
};

} // namespace app
