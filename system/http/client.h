#pragma once

#include "system/clock.h"
#include "system/http/message.h"
#include "system/net/certificates.h"
#include "system/result.h"

#include <functional>
#include <stop_token>

namespace http {

enum class Method { Get, Post };

/// Which machines a request, and every redirect it follows, may go to.
enum class Reach { Anywhere, PublicAddresses };

struct Request {
    Method method = Method::Get;
    std::string url; ///< http or https.
    Headers headers;
    Bytes body;

    std::size_t body_limit = 1 << 20;    ///< Of the response; beyond it the error is `TooLarge`.
    Duration timeout = 30s;              ///< For everything, from looking up the name to the last byte.
    std::optional<Duration> stall_limit; ///< For the wait between one piece of the answer and the next.
    int max_redirects = 0;               ///< With none, a redirect is a response like any other.
    Reach reach = Reach::Anywhere;
    std::stop_token stop; ///< Lets another thread cancel.

    /// When set, sees status and headers of the final response before any of its body. Its error ends the request.
    std::function<Result<>(Response const&)> on_head;
    /// When set, takes the body piece by piece in place of `Response::body`. Its error ends the request.
    std::function<Result<>(ByteView)> on_body;
};

/// Why there is no whole response.
struct Failure : Error {
    bool while_reading_body = false; ///< The server had begun to answer.
};

/// Asks web servers. Any status is a response, not an error. Any thread may use it; a call blocks.
class Client {
public:
    virtual ~Client() = default;
    virtual Result<Response, Failure> send(Request const&) const = 0;
};

class NetworkClient final : public Client {
public:
    explicit NetworkClient(net::TrustRoots roots = {}) : roots_(std::move(roots)) {}
    Result<Response, Failure> send(Request const&) const override;

private:
    net::TrustRoots roots_;
};

} // namespace http
