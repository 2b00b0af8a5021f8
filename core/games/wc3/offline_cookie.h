#pragma once
#include "core/error.h"
#include "system/environment.h"
#include "system/path.h"
#include "system/secret.h"

namespace wc3 {

constexpr std::size_t longest_cookie = 16384;

/// Stores the newest cookie by which the classic service recognises the user.
class OfflineCookieStore {
public:
    explicit OfflineCookieStore(Environment const&);

    /// Absent if the user has no data folder.
    std::optional<Path> const& path() const { return path_; }

    /// Absent if no cookie is stored.
    CoreResult<std::optional<SecretBytes>> read() const;
    CoreResult<> replace(ByteView cookie) const;
    /// Succeeds if no cookie is stored.
    CoreResult<> remove() const;

private:
    std::optional<Path> path_;
};

} // namespace wc3
