#pragma once

#include "system/clock.h"
#include "system/http/message.h"
#include "system/net/certificates.h"
#include "system/result.h"

#include <functional>
#include <stop_token>

namespace http {

enum class Method { Get, Post };

/// Which addresses a request and its redirects may connect to.
enum class Reach { Anywhere, PublicAddresses };

struct Request {
    Method method = Method::Get;
    std::string url; ///< http or https.
    Headers headers;
    Bytes body;

    std::size_t body_limit = 1 << 20;    ///< Of the response. A larger body fails as `TooLarge`.
    Duration timeout = 30s;              ///< For the whole request, from name lookup to the last byte.
    std::optional<Duration> stall_limit; ///< The longest wait for more of the response.
    int max_redirects = 0;               ///< If 0, a redirect is returned like any other response.
    Reach reach = Reach::Anywhere;
    std::stop_token stop; ///< Lets another thread cancel.

    /// If set, gets status and headers of the final response before its body. An error ends the request.
    std::function<Result<>(Response const&)> on_head;
    /// If set, gets the body piece by piece, and `Response::body` stays empty. An error ends the request.
    std::function<Result<>(ByteView)> on_body;
};

/// Why a request failed.
struct Failure : Error {
    bool while_reading_body = false; ///< The headers had already arrived.
};

/// Sends HTTP requests. Any status is a response, not an error. Thread-safe; calls block.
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
