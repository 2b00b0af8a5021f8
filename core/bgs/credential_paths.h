#pragma once

#include "product/product.h"
#include "system/environment.h"
#include "system/path.h"

#include <optional>

namespace bgs {

/// The files for a game's web credential. Both paths are absent if the user has no data folder.
struct CredentialCachePaths {
    std::optional<Path> primary;
    std::optional<Path> legacy; ///< The single file of earlier versions; StarCraft II only.
};

CredentialCachePaths credential_cache_path(ProductKind, Environment const&);

} // namespace bgs
