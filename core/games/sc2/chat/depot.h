#pragma once

#include "core/error.h"
#include "core/games/sc2/native/records/connection.h"

#include <span>

class ServiceProfile;

namespace sc2::chat {

/// Downloads the newest item from its region's depot, or from the storage behind the depot. Blocks until done. Errors
/// name the catalog by `label`.
CoreResult<Bytes> fetch_depot_content(ServiceProfile const&, std::span<CacheStreamItem const>, std::string_view label);

} // namespace sc2::chat
