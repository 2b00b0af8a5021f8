#pragma once

#include "app/uplink/identity.h"
#include "system/environment.h"
#include "system/http/client.h"

namespace app {

/// `OMBRIVANTEL_LIVE_ENDPOINT` or else the profile's address, without slashes at its end, if it is fit to be sent a
/// token. The error is for the user.
Result<std::string> live_endpoint(Environment const&, std::string_view from_profile);

struct LiveRequestError {
    enum class Kind {
        Transient,    ///< Worth another try.
        Rejected,     ///< The service doesn't want this request.
        Unauthorized, ///< It doesn't know the token. There is no message.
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

    /// The error is for the user.
    Result<StoredIdentity> register_feed() const;
    Result<void, LiveRequestError> post_events(SecretBytes const& token, std::string_view batch) const;
};

} // namespace app
