#pragma once

#include "system/http/message.h"
#include "system/net/certificates.h"
#include "system/net/server.h"

namespace http {

/// A request as a server gets it.
struct Incoming {
    std::string method;
    std::string target; ///< Path and query, as sent.
    Headers headers;
    Bytes body;
};

/// Reads one request, with the body that its "Content-Length" announces, and not a byte more.
Result<Incoming> read_request(net::Stream&, Duration timeout);

/// Runs on the connection's thread, perhaps several at once.
using Handler = std::function<Response(Incoming const&)>;

/// A small web server on loopback, one request a connection; HTTPS when it has an identity.
Result<net::Server> serve(std::uint16_t port, std::optional<net::Identity>, Handler);

} // namespace http
