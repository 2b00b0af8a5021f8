#pragma once

#include "updater/appcast/appcast.h"
#include "updater/config.h"
#include "updater/events.h"

#include <stop_token>

namespace updater {

inline constexpr std::size_t largest_feed = 2 << 20;

UpdateResult<std::string> download_feed(UpdaterConfig const&, std::stop_token cancel);

/// Returns the archive's path in the cache. A valid archive that is already there isn't downloaded again.
UpdateResult<Path> download_update(UpdaterConfig const&, AppcastItem const&, EventSender const&,
                                   std::stop_token cancel);

} // namespace updater
