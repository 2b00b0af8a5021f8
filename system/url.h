#pragma once

#include "system/result.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// An absolute URL, parsed by the WHATWG rules, so that client and browser agree on the host.
/// For schemes other than http, https, ws and wss, `path` holds everything after the scheme.
struct Url {
    std::string scheme;                ///< Lower case.
    std::string user_info;             ///< "name:password", or empty.
    std::string host;                  ///< Lower-case ASCII; an IPv6 address in its brackets.
    std::optional<std::uint16_t> port; ///< Absent if it is the scheme's default.
    std::string path;                  ///< Percent-encoded, without dot segments.
    std::optional<std::string> query;
    std::optional<std::string> fragment;

    static Result<Url> parse(std::string_view);

    std::string to_string() const;
    std::uint16_t port_or_default() const;
    /// The target in an HTTP request line.
    std::string path_and_query() const;
    /// Whether this is http or https, which implies a host.
    bool is_web() const { return scheme == "http" || scheme == "https"; }

    bool operator==(Url const&) const = default;
};

using QueryPairs = std::vector<std::pair<std::string, std::string>>;

/// The decoded names and values of a query or a form's body, in order.
QueryPairs parse_query(std::string_view);

/// Percent-encodes everything but letters, digits and "*-._", for a name or value in a query.
std::string encode_query_component(std::string_view);
