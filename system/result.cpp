#include "system/result.h"

#include <fmt/core.h>

#include <cerrno>
#include <cstdlib>
#include <system_error>

namespace {

Error::Kind kind_of(int code)
{
    switch (code) {
    case ETIMEDOUT: return Error::Kind::TimedOut;
    case EPIPE:
    case ECONNRESET:
    case ECONNABORTED:
    case ENOTCONN: return Error::Kind::Closed;
    case ENOENT: return Error::Kind::NotFound;
    default: return Error::Kind::Other;
    }
}

} // namespace

Error Error::within(std::string_view context) const
{
    return {kind, fmt::format("{}: {}", context, text), code};
}

Error os_error(int code)
{
    return {kind_of(code), fmt::format("{} (os error {})", std::generic_category().message(code), code), code};
}

void panic(std::string_view message)
{
    fmt::print(stderr, "ombrivantel: {}\n", message);
    std::abort();
}
