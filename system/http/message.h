#pragma once

#include "system/bytes.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace http {

/// Names and values in the order of the wire; a name may repeat.
using Headers = std::vector<std::pair<std::string, std::string>>;

/// The first value under this name, whatever its case.
std::optional<std::string_view> find_header(Headers const&, std::string_view name);

struct Response {
    int status = 200;
    Headers headers;
    Bytes body;

    bool is_success() const { return status >= 200 && status < 300; }
};

/// What stands before the body of a request or a response.
struct Head {
    std::string first_line;
    Headers headers;
};

/// Reads the lines up to the empty one. Nothing if one of them is no header.
std::optional<Head> parse_head(std::string_view);

/// The lines of a head with the empty one that ends it.
std::string to_string(Head const&);

} // namespace http
