#pragma once

#include "system/http/message.h"
#include "system/net/certificates.h"
#include "system/net/server.h"

namespace http {

/// A request that a server received.
struct Incoming {
    std::string method;
    std::string target; ///< Path and query, as sent.
    Headers headers;
    Bytes body;
};

/// Reads one request, with the body that its "Content-Length" announces, and not a byte more.
Result<Incoming> read_request(net::Stream&, Duration timeout);

/// Runs on the connection's thread. Several calls may run at the same time.
using Handler = std::function<Response(Incoming const&)>;

/// A small web server on loopback that answers one request per connection. Uses HTTPS if it has an identity.
Result<net::Server> serve(std::uint16_t port, std::optional<net::Identity>, Handler);

} // namespace http
