/*
 * Converts between the text of a head and a `Head`, and looks up headers. Parsing accepts lines
 * that end in a bare "\n" and trims the values, while writing uses "\r\n" throughout, so a parsed
 * head may not be written back byte for byte.
 */
#include "system/http/message.h"

#include "system/strings.h"

namespace http {

// The result points into `headers` and is valid only as long as they stay unchanged.
std::optional<std::string_view> find_header(Headers const& headers, std::string_view name)
{
    for (auto const& header : headers)
        if (strings::equal_ignoring_ascii_case(header.first, name))
            return header.second;
    return std::nullopt;
}

std::optional<Head> parse_head(std::string_view text)
{
    auto const lines = strings::split(text, '\n');
    Head head{.first_line = std::string(strings::trim_ascii(lines.front()))};
    for (auto const line : std::span(lines).subspan(1)) {
        if (strings::trim_ascii(line).empty())
            break;
        auto const colon = line.find(':');
        // The first colon separates, so "Host: a:80" has the value "a:80". An empty name is
        // refused.
        if (colon == line.npos || colon == 0)
            return std::nullopt;
        head.headers.emplace_back(line.substr(0, colon), strings::trim_ascii(line.substr(colon + 1)));
    }
    return head;
}

std::string to_string(Head const& head)
{
    auto text = head.first_line + "\r\n";
    for (auto const& [name, value] : head.headers)
        text += name + ": " + value + "\r\n";
    return text + "\r\n";
}

} // namespace http
