#pragma once

#include "updater/appcast/appcast.h"
#include "updater/config.h"
#include "updater/events.h"

#include <stop_token>

namespace updater {

inline constexpr std::size_t largest_feed = 2 << 20;

UpdateResult<std::string> download_feed(UpdaterConfig const&, std::stop_token cancel);

/// Answers where the archive lies in the cache. A sound one that lies there already isn't fetched again.
UpdateResult<Path> download_update(UpdaterConfig const&, AppcastItem const&, EventSender const&,
                                   std::stop_token cancel);

} // namespace updater
