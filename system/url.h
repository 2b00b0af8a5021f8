#pragma once

#include "system/result.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// An absolute address, read the way a browser reads it (the WHATWG rules), so that both mean the same host.
/// Of a scheme other than http, https, ws and wss only `scheme` is taken apart; all the rest stands in `path`.
struct Url {
    std::string scheme;                ///< Lower case.
    std::string user_info;             ///< "name:password", or empty.
    std::string host;                  ///< Lower-case ASCII; an IPv6 address in its brackets.
    std::optional<std::uint16_t> port; ///< Absent when it is the scheme's own.
    std::string path;                  ///< Percent-encoded, without dot segments.
    std::optional<std::string> query;
    std::optional<std::string> fragment;

    static Result<Url> parse(std::string_view);

    std::string to_string() const;
    std::uint16_t port_or_default() const;
    /// What a request line names.
    std::string path_and_query() const;
    /// Whether this is http or https, which implies a host.
    bool is_web() const { return scheme == "http" || scheme == "https"; }

    bool operator==(Url const&) const = default;
};

using QueryPairs = std::vector<std::pair<std::string, std::string>>;

/// The decoded names and values of a query or a form's body, in order.
QueryPairs parse_query(std::string_view);

/// Safe as a name or value in a query: all but letters, digits and "*-._" is percent-encoded.
std::string encode_query_component(std::string_view);
