#pragma once

#include "system/result.h"

/// A domain or IPv4 address as a browser would write it: lower-case ASCII, or four decimal numbers.
Result<std::string> canonical_host(std::string_view percent_decoded);

/// Returns the shortest form: "[0:0::1]" becomes "[::1]".
Result<std::string> canonical_ipv6_host(std::string_view in_brackets);
