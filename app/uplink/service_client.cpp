/*
 * Picks and checks the address of a web service, and sends it two kinds of POST request: one
 * registers a feed, the other delivers a batch of events. Both run through `post_live_request`,
 * which collects the reply, records the exchange with its tokens replaced, and sorts failures into
 * kinds. Captures and error messages are built from the redacted text, while the caller gets the
 * body as it came, because a registration has to read its new token from it.
 */
#include "app/uplink/service_client.h"

#include "core/capture/capture.h"
#include "system/strict_json.h"
#include "system/strings.h"
#include "system/unicode.h"
#include "system/url.h"

#include <algorithm>
#include <span>

namespace app {
namespace {

using Kind = LiveRequestError::Kind;

constexpr std::size_t longest_reply = 65'536;
constexpr std::size_t longest_excerpt = 200;
constexpr std::string_view redacted = "<redacted>";
constexpr std::string_view registration_request = R"({"product":"sc2","client_version":")" OMBRIVANTEL_VERSION R"("})";
constexpr std::string_view loopback_hosts[] = {"localhost", "127.0.0.1", "[::1]"};

Result<> validate_live_endpoint(std::string_view endpoint)
{
    auto const url = Url::parse(endpoint);
    if (!url)
        return fail(fmt::format("bad endpoint {}: {}", endpoint, url.error().text));
    if (!url->is_web())
        return fail("unsupported endpoint scheme " + url->scheme);
    if (url->scheme == "http" && !std::ranges::count(loopback_hosts, url->host))
        return fail("plain http endpoints are only allowed toward loopback");
    return {};
}

/// The position of the closing quote of the JSON string that begins at `start`; the end of the text if there is none.
std::size_t end_of_string(std::string_view json, std::size_t start)
{
    // A backslash takes the next character with it, so an escaped quote doesn't end the string.
    while (start < json.size() && json[start] != '"')
        start += json[start] == '\\' ? 2 : 1;
    // A backslash at the very end moves `start` one past the text.
    return std::min(start, json.size());
}

/// The values of all "token" keys. Searches the text instead of parsing it, since even a malformed reply may contain a
/// valid token.
std::vector<std::string> tokens_in(std::string_view json)
{
    constexpr std::string_view key = R"("token")";
    std::vector<std::string> tokens;
    for (auto at = json.find(key); at != json.npos; at = json.find(key, at + 1)) {
        auto const value = json.find_first_not_of(": \t\r\n", at + key.size());
        // The value is kept as written, escapes included, so that it matches the reply's own text.
        // If the closing quote is missing, the rest of the text counts as the token.
        if (value != json.npos && json[value] == '"')
            tokens.emplace_back(json.substr(value + 1, end_of_string(json, value + 1) - value - 1));
    }
    return tokens;
}

/// Redacts the tokens, so that the text can be shown. A service may repeat them anywhere in its reply.
std::string without_tokens(std::string_view text, std::span<std::string const> tokens)
{
    std::string shown;
    while (!text.empty()) {
        // An empty token has to be skipped: it would match everywhere and remove nothing, so the
        // loop would never end.
        auto const token = std::ranges::find_if(
            tokens, [&](std::string const& each) { return !each.empty() && text.starts_with(each); });
        bool const is_secret = token != tokens.end();
        shown += is_secret ? redacted : text.substr(0, 1);
        text.remove_prefix(is_secret ? token->size() : 1);
    }
    return shown;
}

// Expects a reply that is already redacted, since an excerpt of it goes into the message.
LiveRequestError error_of(int status, std::string_view reply)
{
    if (status == 401 || status == 403)
        return {Kind::Unauthorized};
    if (status / 100 == 3)
        return {Kind::Redirected, fmt::format("endpoint redirects (HTTP {}); use the final URL", status)};
    // A timeout (408) or a rate limit (429) can pass, so these two stay transient. The cut at 200
    // bytes may split a character: after 199 letters, only half of an é is left, which `repaired`
    // turns into a replacement character.
    if (status / 100 == 4 && status != 408 && status != 429)
        return {Kind::Rejected,
                fmt::format("HTTP {}: {}", status, unicode::repaired(reply.substr(0, longest_excerpt)))};
    return {Kind::Transient, fmt::format("HTTP {}", status)};
}

// With a token, the last header must be the placeholder for the authorization, because its value
// is overwritten here.
Result<http::Response, http::Failure> send_with(http::Client const& web, http::Request request,
                                                SecretBytes const* token)
{
    if (!token)
        return web.send(request);
    // A control character such as a line break would end the header early, so the request fails
    // before anything is sent. Only the tab is let through.
    if (std::ranges::any_of(token->view(), [](auto byte) { return (byte < ' ' && byte != '\t') || byte == 0x7F; }))
        return fail(http::Failure{{.text = "the token cannot stand in a header"}});
    auto& authorization = request.headers.back().second = "Bearer ";
    authorization += as_text(token->view());
    auto reply = web.send(request);
    // The header holds its own copy of the token, which has to go whether or not the request
    // worked.
    wipe(authorization);
    return reply;
}

/// Returns the body of a successful reply.
Result<SecretBuffer, LiveRequestError> post_live_request(LiveServiceClient const& client, std::string_view path,
                                                         SecretBytes const* token, std::string_view body)
{
    SecretBuffer reply_body;
    auto const url = client.endpoint + std::string(path);
    http::Request request{
        .method = http::Method::Post,
        .url = url,
        .headers = {{"Content-Type", "application/json"}},
        .body = to_bytes(body),
        .body_limit = longest_reply,
        .timeout = client.timeout,
        .stop = client.stop,
        .on_body = [&](ByteView piece) -> Result<> {
            append(reply_body, piece);
            return {};
        },
    };
    // A placeholder, so that the capture below shows the header without the token. `send_with`
    // fills in the real value afterwards.
    if (token)
        request.headers.emplace_back("Authorization", redacted);
    // Captured before sending, so that a request that fails is on record too.
    inspect::capture_http_request("POST", url, request.headers, request.body);

    auto reply = send_with(client.web, std::move(request), token);
    if (!reply) {
        // The step leads the message, as in "read: the response is larger than 65536 bytes".
        auto const step = reply.error().while_reading_body ? "read" : "send";
        return fail(LiveRequestError{Kind::Transient, reply.error().within(step).text});
    }
    auto tokens = tokens_in(as_text(reply_body));
    // The service may repeat the token that was sent, for example in an error text, so it is
    // redacted along with those in the reply.
    if (token)
        tokens.emplace_back(as_text(token->view()));
    for (auto& [name, value] : reply->headers) {
        name = strings::ascii_lower(name);
        value = without_tokens(value, tokens);
    }
    // Must come before the tokens are wiped, since it searches for them.
    auto const shown = without_tokens(as_text(reply_body), tokens);
    for (auto& each : tokens)
        wipe(each);
    inspect::capture_http_response("POST", url, static_cast<std::uint16_t>(reply->status), reply->headers,
                                   as_bytes(shown));
    if (!reply->is_success())
        return fail(error_of(reply->status, shown));
    return reply_body;
}

Result<StoredIdentity> read_register_response(std::string_view reply)
{
    std::string id, token_text, url;
    strict_json::Record const feed{"RegisteredFeed", {{"id", &id}, {"token", &token_text}, {"url", &url}}};
    auto const read = strict_json::read(reply, {"RegisterResponse", {{"feed", feed}}});
    // Copied and wiped before any check, so that the early returns below leave no plain text
    // behind in `token_text`.
    auto token = SecretBytes::copy_of(as_bytes(token_text));
    wipe(token_text);
    // An empty text gives no token. If reading failed as well, the read error is the one reported.
    if (!read || !token)
        return fail("bad registration response: " + (read ? "the token is empty" : read.error().text));
    if (!is_page_address(url))
        return fail("bad registration response: the url is no web address");
    return StoredIdentity{*std::move(token), std::move(id), std::move(url)};
}

} // namespace

Result<std::string> live_endpoint(Environment const& environment, std::string_view from_profile)
{
    auto const chosen = environment.get("OMBRIVANTEL_LIVE_ENDPOINT");
    // A value that isn't valid UTF-8 is ignored in favor of the profile. An empty one still
    // overrides it, and then fails the validation.
    bool const overridden = chosen && unicode::is_valid(*chosen);
    if (!overridden && from_profile.empty())
        return fail("The service profile has no live_endpoint.");
    auto endpoint = overridden ? *chosen : std::string(from_profile);
    // For a text of slashes only, the search returns `npos`, and adding 1 wraps to 0, so
    // everything is erased. The request paths bring their own leading slash.
    endpoint.erase(endpoint.find_last_not_of('/') + 1);
    TRY(validate_live_endpoint(endpoint));
    return endpoint;
}

Result<StoredIdentity> LiveServiceClient::register_feed() const
{
    auto const reply = post_live_request(*this, "/v1/feeds", nullptr, registration_request);
    // An unauthorized error carries no message, so the user gets a fixed text instead.
    if (!reply)
        return fail(reply.error().kind == Kind::Unauthorized ? "registration refused" : reply.error().message);
    return read_register_response(as_text(*reply));
}

Result<void, LiveRequestError> LiveServiceClient::post_events(SecretBytes const& token, std::string_view batch) const
{
    TRY(post_live_request(*this, "/v1/events", &token, batch));
    return {};
}

} // namespace app
