#pragma once

#include "core/error.h"
#include "core/games/sc2/native/records/connection.h"

#include <span>

class ServiceProfile;

namespace sc2::chat {

/// Downloads the newest of the items from its region's depot, or from the storage behind it. Blocks meanwhile.
/// `label` says in errors which catalog was wanted.
CoreResult<Bytes> fetch_depot_content(ServiceProfile const&, std::span<CacheStreamItem const>, std::string_view label);

} // namespace sc2::chat
