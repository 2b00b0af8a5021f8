#include "core/bgs/credential_paths.h"

#include "system/folders.h"

#include <fmt/core.h>

namespace bgs {

CredentialCachePaths credential_cache_path(ProductKind product, Environment const& environment)
{
    auto const folder = folders::user_data(environment);
    if (!folder)
        return {};

    CredentialCachePaths paths{.primary = *folder / fmt::format("web-credentials-{}.bin", program_code(product))};
    if (product == ProductKind::StarCraft2)
        paths.legacy = *folder / "web-credentials.bin";
    return paths;
}

} // namespace bgs
