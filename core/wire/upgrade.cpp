#include "core/wire/upgrade.h"

#include "core/capture/capture.h"
#include "system/crypto.h"
#include "system/descriptor.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>

namespace wire {
namespace {

constexpr std::string_view key_suffix = "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
constexpr std::string_view line_end = "\r\n";
constexpr std::string_view head_end = "\r\n\r\n";
constexpr std::size_t head_limit = 65'536;
constexpr std::uint16_t switching_protocols = 101;

struct Answer {
    std::string head;
    /// Frames that arrived in the same read as the head.
    Bytes early;
};

/// Skips lines that are not headers.
http::Head parse_leniently(std::string_view text)
{
    auto const take_line = [&] {
        auto const line = text.substr(0, text.find(line_end));
        text.remove_prefix(std::min(text.size(), line.size() + line_end.size()));
        return line;
    };
    http::Head head{std::string(take_line())};
    while (!text.empty()) {
        auto const line = take_line();
        if (auto const colon = line.find(':'); colon != std::string_view::npos)
            head.headers.emplace_back(unicode::trim(line.substr(0, colon)), unicode::trim(line.substr(colon + 1)));
    }
    return head;
}

/// Captures every response, even one that is then rejected.
void capture_answer(UpgradeRequest const& request, std::string_view answer)
{
    auto const head = parse_leniently(unicode::repaired(answer));
    auto const pieces = strings::split(head.first_line, ' ');
    auto const status = pieces.size() >= 2 ? strings::parse_integer<std::uint16_t>(pieces[1]) : std::nullopt;
    if (status)
        inspect::capture_http_response("GET", request.shown_uri(), *status, head.headers, {});
}

CoreResult<Answer> ask_for_upgrade(net::Stream& stream, UpgradeRequest const& request, Duration timeout)
{
    auto const text = http::to_string({"GET " + request.path + " HTTP/1.1", request.headers()});
    Deadline const deadline(timeout);
    TRY(stream.write(as_bytes(text), timeout));

    std::string received;
    while (true) {
        if (auto const end = received.find(head_end); end != std::string::npos) {
            auto const size = end + head_end.size();
            capture_answer(request, received.substr(0, size));
            return Answer{received.substr(0, size), to_bytes(received.substr(size))};
        }
        if (received.size() == head_limit)
            return fail(CoreError::Transport, "upgrade headers exceed {} bytes", head_limit);
        if (deadline.remaining() <= 0s)
            return fail(Error::Kind::TimedOut, "the answer to the upgrade did not come in time");

        std::array<std::uint8_t, 4096> block;
        auto const room = std::span(block).first(std::min(block.size(), head_limit - received.size()));
        auto const count = stream.read(room, deadline.remaining());
        if (!count && net::is_end_of_stream(count.error()))
            return fail(CoreError::Transport, "server closed during the upgrade");
        if (!count)
            return fail(count.error());
        received += as_text(room.first(*count));
    }
}

bool grants_upgrade(std::string_view status_line)
{
    auto const pieces = strings::split(status_line, ' ');
    return pieces.size() >= 2 && pieces[1] == std::to_string(switching_protocols);
}

bool has_token(http::Headers const& headers, std::string_view name, std::string_view token)
{
    return std::ranges::any_of(strings::split(http::find_header(headers, name).value_or(""), ','), [&](auto listed) {
        return strings::equal_ignoring_ascii_case(strings::trim_ascii(listed), token);
    });
}

bool accepts_key(http::Headers const& headers, UpgradeRequest const& request)
{
    return http::find_header(headers, "Sec-WebSocket-Accept") == accept_value_for(request.key);
}

bool agrees_on_sub_protocol(http::Headers const& headers, UpgradeRequest const& request)
{
    return http::find_header(headers, "Sec-WebSocket-Protocol") == request.sub_protocol;
}

Result<http::Headers> check_strictly(std::string_view answer, UpgradeRequest const& request)
{
    auto head = http::parse_head(answer);
    if (!head || !head->first_line.starts_with("HTTP/1.1 "))
        return fail("the answer is not HTTP/1.1");
    if (!grants_upgrade(head->first_line))
        return fail("the server answered " + strings::quoted(unicode::repaired(head->first_line)));
    if (!has_token(head->headers, "Upgrade", "websocket") || !has_token(head->headers, "Connection", "Upgrade"))
        return fail("the answer does not confirm the upgrade");
    if (!accepts_key(head->headers, request))
        return fail("the answer has an invalid Sec-WebSocket-Accept");
    if (http::find_header(head->headers, "Sec-WebSocket-Extensions"))
        return fail("the server chose an extension that was not offered");
    return std::move(head->headers);
}

} // namespace

std::string UpgradeRequest::shown_uri() const
{
    auto const whole = uri();
    auto const mark = whole.find('?');
    if (mark == whole.npos)
        return whole;

    auto shown = whole.substr(0, mark);
    char separator = '?';
    for (auto const parameter : strings::split(std::string_view(whole).substr(mark + 1), '&')) {
        // A parameter without a name is only a value, which may end in the "=" signs of base64 padding.
        auto const unpadded = parameter.substr(0, parameter.find_last_not_of('=') + 1);
        auto const name = unpadded.substr(0, unpadded.find('=') + 1);
        shown += fmt::format("{}{}<redacted>", std::exchange(separator, '&'), name);
    }
    return shown;
}

http::Headers UpgradeRequest::headers() const
{
    http::Headers headers{
        {"Host", authority},        {"Upgrade", "websocket"},        {"Connection", "Upgrade"},
        {"Sec-WebSocket-Key", key}, {"Sec-WebSocket-Version", "13"},
    };
    if (sub_protocol)
        headers.emplace_back("Sec-WebSocket-Protocol", *sub_protocol);
    return headers;
}

std::string accept_value_for(std::string_view key)
{
    return crypto::base64_encode(crypto::sha1({as_bytes(key), as_bytes(key_suffix)}));
}

CoreError handshake_error(std::string_view cause)
{
    return {CoreError::Transport, fmt::format("BGS websocket handshake failed: {}", cause)};
}

CoreResult<WebSocketStream::Upgraded> front_door_upgrade(std::unique_ptr<net::Stream> stream,
                                                         UpgradeRequest const& request, Duration timeout)
{
    auto answer = ask_for_upgrade(*stream, request, timeout);
    if (!answer)
        return fail(handshake_error(answer.error().detail()));
    auto const headers = check_strictly(answer->head, request);
    if (!headers)
        return fail(handshake_error(headers.error().text));

    if (!agrees_on_sub_protocol(*headers, request))
        return fail(CoreError::Transport, "Battle.net selected an unexpected websocket subprotocol");
    return WebSocketStream::Upgraded{std::move(stream), request.key, std::move(answer->early)};
}

CoreResult<WebSocketStream::Upgraded> classic_edge_upgrade(std::unique_ptr<net::Stream> stream,
                                                           UpgradeRequest const& request, Duration timeout)
{
    auto answer = TRY(ask_for_upgrade(*stream, request, timeout));
    auto const text = unicode::repaired(answer.head);
    auto const head = parse_leniently(text);
    if (!grants_upgrade(head.first_line))
        return fail(CoreError::Transport, "classic upgrade rejected: {} (response: {})", head.first_line,
                    strings::replace_all(text, line_end, " | "));
    if (!accepts_key(head.headers, request))
        return fail(CoreError::Transport, "classic edge returned an invalid Sec-WebSocket-Accept");
    if (!agrees_on_sub_protocol(head.headers, request))
        return fail(CoreError::Transport, "classic edge selected an unexpected websocket subprotocol");
    return WebSocketStream::Upgraded{std::move(stream), request.key, std::move(answer.early)};
}

} // namespace wire
