/*
 * Parses URLs into canonical parts, writes them back and handles query strings. Parsing cleans the
 * text, splits off the scheme, then cuts fragment, query and path away in turn until only the
 * authority is left. Each part is percent-encoded with its own set of characters as it is stored,
 * so printing merely joins the parts. The order of the cuts decides which part a mark belongs to.
 */
#include "system/url.h"

#include "system/strings.h"
#include "system/unicode.h"
#include "system/url_host.h"

#include <fmt/core.h>

#include <algorithm>

namespace {

// Also serves as the list of schemes whose URLs have a host. For any other scheme, parsing keeps
// the rest as a bare path.
constexpr std::pair<std::string_view, std::uint16_t> default_ports[] = {
    {"http", 80}, {"https", 443}, {"ws", 80}, {"wss", 443}};

// The characters that each part of a URL percent-encodes, besides control and non-ASCII characters.
constexpr std::string_view unsafe_in_fragment = " \"<>`";
constexpr std::string_view unsafe_in_query = " \"#<>'";
constexpr std::string_view unsafe_in_path = " \"#<>?`{}";
constexpr std::string_view unsafe_in_user_info = " \"#<>?`{}/;=@[\\]^|";
// Unlike the sets above, this one contains the percent sign, so "%20" becomes "%2520" and decodes
// to the original text. In the other parts, escapes that are already there stay as they are.
constexpr std::string_view unsafe_in_component = " !\"#$%&'()+,/:;<=>?@[\\]^`{|}~";

std::optional<std::uint16_t> default_port(std::string_view scheme)
{
    for (auto const& [name, port] : default_ports)
        if (name == scheme)
            return port;
    return std::nullopt;
}

std::string percent_encode(std::string_view text, std::string_view unsafe)
{
    std::string encoded;
    // Works on bytes, so each byte of a non-ASCII character gets its own escape: "é" becomes
    // "%C3%A9".
    for (unsigned char const c : text) {
        if (c < ' ' || c > '~' || unsafe.find(static_cast<char>(c)) != unsafe.npos)
            encoded += fmt::format("%{:02X}", c);
        else
            encoded += static_cast<char>(c);
    }
    return encoded;
}

std::string percent_decode(std::string_view text)
{
    std::string decoded;
    for (std::size_t at = 0; at < text.size(); ++at) {
        // An escape needs two hexadecimal digits after the sign. Anything else, such as "%zz" or a
        // percent sign at the end, stays as literal text.
        bool const may_be_escape = text[at] == '%' && at + 2 < text.size();
        auto const byte =
            may_be_escape ? strings::parse_integer<std::uint8_t>(text.substr(at + 1, 2), 16) : std::nullopt;
        decoded += byte ? static_cast<char>(*byte) : text[at];
        at += byte ? 2 : 0;
    }
    return decoded;
}

/// Like browsers, removes blanks and control characters at both ends, and tabs and line breaks anywhere.
std::string cleaned(std::string_view text)
{
    // The parameter is unsigned so that bytes of non-ASCII characters aren't taken for padding.
    auto const is_padding = [](unsigned char c) { return c <= ' '; };
    while (!text.empty() && is_padding(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && is_padding(text.back()))
        text.remove_suffix(1);
    std::string clean(text);
    std::erase_if(clean, [](char c) { return c == '\t' || c == '\n' || c == '\r'; });
    return clean;
}

/// Cuts `text` at the first `mark`, and returns what follows the mark.
std::optional<std::string_view> cut_after(std::string_view& text, char mark)
{
    auto const at = text.find(mark);
    // A missing mark differs from one with nothing after it: "/a" has no query, but "/a?" has an
    // empty one and keeps its question mark when printed.
    if (at == text.npos)
        return std::nullopt;
    auto const tail = text.substr(at + 1);
    text = text.substr(0, at);
    return tail;
}

bool is_scheme(std::string_view lower)
{
    return !lower.empty() && lower.front() >= 'a' && lower.front() <= 'z' &&
           lower.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789+-.") == lower.npos;
}

// `url.scheme` must be set before this call, since the port is compared with the scheme's default.
Result<> read_authority(std::string_view authority, Url& url)
{
    // The last `@` ends the user information, so in "a@b@host" the host is "host" and the first
    // `@` is stored as "%40".
    if (auto const at = authority.rfind('@'); at != authority.npos) {
        url.user_info = percent_encode(authority.substr(0, at), unsafe_in_user_info);
        authority.remove_prefix(at + 1);
    }

    // In a bracketed IPv6 address the search begins at the closing bracket, so "[::1]:8080" is cut
    // before the port and not at a colon of the address.
    auto const colon = authority.find(':', authority.starts_with('[') ? authority.find(']') : 0);
    auto const host = authority.substr(0, colon);
    url.host = TRY(host.starts_with('[') ? canonical_ipv6_host(host) : canonical_host(percent_decode(host)));
    // A colon with nothing after it counts as no port.
    if (colon == authority.npos || colon + 1 == authority.size())
        return {};

    url.port = strings::parse_integer<std::uint16_t>(authority.substr(colon + 1));
    if (!url.port)
        return fail("invalid port number");
    if (url.port == default_port(url.scheme))
        url.port.reset();
    return {};
}

std::string canonical_path(std::string_view without_first_slash)
{
    std::vector<std::string> kept;
    bool ends_in_dots = false;
    for (auto const segment : strings::split(without_first_slash, '/')) {
        // Dots may be written as "%2e" in either case, and the escaped forms must act like the
        // plain ones.
        auto const dots = strings::replace_all(strings::ascii_lower(segment), "%2e", ".");
        ends_in_dots = dots == "." || dots == "..";
        if (!ends_in_dots)
            kept.push_back(percent_encode(segment, unsafe_in_path));
        else if (dots == ".." && !kept.empty())
            kept.pop_back();
    }
    // A path that ends in dots names a folder, so an empty last segment keeps its slash: "a/b/.."
    // becomes "/a/".
    if (ends_in_dots)
        kept.emplace_back();
    return "/" + strings::join(kept, "/");
}

std::string decode_query_component(std::string_view text)
{
    // Plus signs become blanks before decoding, so "a+b%2Bc" yields "a b+c" with its real plus
    // intact. Repair comes last because decoded bytes may be invalid UTF-8.
    return unicode::repaired(percent_decode(strings::replace_all(text, "+", " ")));
}

} // namespace

Result<Url> Url::parse(std::string_view text)
{
    // `scheme` and `rest` are views into this string, so it must live until parsing ends.
    auto const clean = cleaned(text);
    std::string_view scheme = clean;
    auto rest = cut_after(scheme, ':');
    Url url{.scheme = strings::ascii_lower(scheme)};
    if (!rest || !is_scheme(url.scheme))
        return fail("relative URL without a base");
    if (!default_port(url.scheme)) {
        url.path = percent_encode(*rest, "");
        return url;
    }

    // The fragment is cut before the query, because a `?` after the `#` belongs to the fragment.
    if (auto const fragment = cut_after(*rest, '#'))
        url.fragment = percent_encode(*fragment, unsafe_in_fragment);
    if (auto const query = cut_after(*rest, '?'))
        url.query = percent_encode(*query, unsafe_in_query);

    // Backslashes count as slashes only in the authority and path. Query and fragment are already
    // cut off and keep theirs.
    auto const slashed = strings::replace_all(*rest, "\\", "/");
    // Skips any number of leading slashes. If nothing else follows, the search finds no position
    // and the minimum makes the authority empty.
    auto authority = std::string_view(slashed).substr(std::min(slashed.find_first_not_of('/'), slashed.size()));
    // This cut also shortens `authority` to the part before the slash, so it must come before the
    // authority is read.
    url.path = canonical_path(cut_after(authority, '/').value_or(""));
    TRY(read_authority(authority, url));
    return url;
}

std::string Url::to_string() const
{
    // An empty host marks a URL whose scheme has no default port. Its path holds everything after
    // the colon.
    if (host.empty())
        return scheme + ":" + path;
    return fmt::format("{}://{}{}{}{}{}", scheme, user_info.empty() ? "" : user_info + "@", host,
                       port ? fmt::format(":{}", *port) : "", path_and_query(), fragment ? "#" + *fragment : "");
}

std::uint16_t Url::port_or_default() const
{
    // Gives 0 if the URL names no port and its scheme has no default.
    return port.value_or(default_port(scheme).value_or(0));
}

std::string Url::path_and_query() const
{
    return query ? path + "?" + *query : path;
}

QueryPairs parse_query(std::string_view query)
{
    QueryPairs pairs;
    for (auto name : strings::split(query, '&')) {
        if (name.empty())
            continue;
        // The cut shortens `name` to the part before the first equals sign, so it must precede the
        // decoding of the name. "b=1=2" gives "b" and "1=2", and a name alone gets an empty value.
        auto const value = cut_after(name, '=').value_or("");
        pairs.emplace_back(decode_query_component(name), decode_query_component(value));
    }
    return pairs;
}

std::string encode_query_component(std::string_view text)
{
    return percent_encode(text, unsafe_in_component);
}
