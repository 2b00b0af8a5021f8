#pragma once
#include "core/error.h"
#include "system/environment.h"
#include "system/path.h"
#include "system/secret.h"

namespace wc3 {

constexpr std::size_t longest_cookie = 16384;

/// Keeps the newest of the cookies by which the classic service knows the user again.
class OfflineCookieStore {
public:
    explicit OfflineCookieStore(Environment const&);

    /// Nothing for a user without a folder.
    std::optional<Path> const& path() const { return path_; }

    /// Having none is no error.
    CoreResult<std::optional<SecretBytes>> read() const;
    CoreResult<> replace(ByteView cookie) const;
    /// Succeeds as well when there is none.
    CoreResult<> remove() const;

private:
    std::optional<Path> path_;
};

} // namespace wc3
