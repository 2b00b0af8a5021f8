#pragma once

#include "system/bytes.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace http {

/// Names and values in the order of the message; a name may repeat.
using Headers = std::vector<std::pair<std::string, std::string>>;

/// The first value under this name, whatever its case.
std::optional<std::string_view> find_header(Headers const&, std::string_view name);

struct Response {
    int status = 200;
    Headers headers;
    Bytes body;

    bool is_success() const { return status >= 200 && status < 300; }
};

/// The first line and the headers of a request or response.
struct Head {
    std::string first_line;
    Headers headers;
};

/// Parses the text up to the first empty line. Returns nothing if a line isn't a header.
std::optional<Head> parse_head(std::string_view);

/// The text of a head, including the empty line that ends it.
std::string to_string(Head const&);

} // namespace http
