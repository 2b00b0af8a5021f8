#pragma once

#include "product/product.h"
#include "system/environment.h"
#include "system/path.h"

#include <optional>

namespace bgs {

/// Where a game's web credential is kept. Both are absent when the user has no known folder.
struct CredentialCachePaths {
    std::optional<Path> primary;
    std::optional<Path> legacy; ///< The single file of earlier versions; StarCraft II only.
};

CredentialCachePaths credential_cache_path(ProductKind, Environment const&);

} // namespace bgs
