/*
 * Serves one request per connection: `serve` sets up TLS if there is an identity, and `answer`
 * then reads the request, calls the handler and writes the response. `read_request` reads the head
 * and then the body under one common deadline. It needs only a stream, so other servers can use it
 * too.
 */
#include "system/http/server.h"

#include "system/descriptor.h"
#include "system/net/tls.h"
#include "system/strings.h"

#include <fmt/core.h>

namespace http {
namespace {

// Includes the empty line; a head of exactly 65,536 bytes still passes.
constexpr std::size_t longest_head = 64 << 10;
constexpr std::size_t longest_body = 16 << 20;
// Applies separately to accepting TLS, reading the request and writing the response, so a
// connection may last longer in total.
constexpr auto client_timeout = 30s;

/// Reads byte by byte, since another protocol may follow the head.
Result<Head> read_head(net::Stream& stream, Deadline deadline)
{
    std::string text;
    while (!text.ends_with("\r\n\r\n")) {
        if (text.size() == longest_head)
            return fail(Error::Kind::TooLarge, "the request's head is too long");
        std::uint8_t byte = 0;
        TRY(stream.read({&byte, 1}, deadline.remaining()));
        text += static_cast<char>(byte);
    }
    auto head = parse_head(text);
    if (!head)
        return fail("the request has a malformed header");
    return *std::move(head);
}

Result<Bytes> read_body(net::Stream& stream, Headers const& headers, Deadline deadline)
{
    // Without the header the body is empty. The length is checked before the buffer is allocated,
    // so a client can't make the server reserve more than `longest_body`.
    auto const length = strings::parse_integer<std::size_t>(find_header(headers, "Content-Length").value_or("0"));
    if (!length || *length > longest_body)
        return fail(Error::Kind::TooLarge, "the request announces an unfit length");
    Bytes body(*length);
    // A read may deliver only part of what was asked for, so `rest` shrinks until the body is
    // complete.
    for (std::span rest(body); !rest.empty();) {
        auto const count = TRY(stream.read(rest, deadline.remaining()));
        rest = rest.subspan(count);
    }
    return body;
}

Result<> answer(net::Stream& stream, Handler const& handler)
{
    // If this fails, the handler isn't called and the client gets no response.
    auto const request = TRY(read_request(stream, client_timeout));
    auto response = handler(request);

    // Any status outside 200 to 299 gets the same phrase, as in "HTTP/1.1 404 Status".
    Head head{fmt::format("HTTP/1.1 {} {}", response.status, response.is_success() ? "OK" : "Status"),
              std::move(response.headers)};
    head.headers.emplace_back("Content-Length", std::to_string(response.body.size()));
    head.headers.emplace_back("Connection", "close");
    auto message = to_bytes(to_string(head));
    append(message, response.body);
    return stream.write(message, client_timeout);
}

} // namespace

Result<Incoming> read_request(net::Stream& stream, Duration timeout)
{
    Deadline const deadline(timeout);
    auto head = TRY(read_head(stream, deadline));
    auto const words = strings::split(head.first_line, ' ');
    // "GET /a HTTP/1.1" has three words; a target with an unencoded space would give four and is
    // refused.
    if (words.size() != 3)
        return fail("the request line is malformed");
    auto body = TRY(read_body(stream, head.headers, deadline));
    return Incoming{std::string(words[0]), std::string(words[1]), std::move(head.headers), std::move(body)};
}

Result<net::Server> serve(std::uint16_t port, std::optional<net::Identity> identity, Handler handler)
{
    // Errors are ignored, since each concerns only one client.
    return net::Server::start(port, [identity = std::move(identity), handler = std::move(handler)](net::TcpStream tcp) {
        // If TLS can't be set up, the connection ends without a response.
        if (!identity)
            answer(tcp, handler);
        else if (auto tls = net::TlsStream::accept(std::move(tcp), *identity, client_timeout))
            answer(*tls, handler);
    });
}

} // namespace http
