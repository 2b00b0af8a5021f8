#pragma once

#include "system/file_lock.h"
#include "updater/appcast/appcast.h"
#include "updater/config.h"
#include "updater/events.h"

#include <stop_token>

namespace updater {

/// An update that is verified, unpacked and checked.
struct StagedUpdate {
    AppcastItem item;
    Path archive_path;
    Path staging_directory;
    Path install_source;  ///< The folder within `staging_directory` that holds the client.
    FileLock folder_lock; ///< Keeps other clients from removing the staging folder.
};

/// Verifies the archive, unpacks it into a new folder of the cache, and checks the contents.
UpdateResult<StagedUpdate> stage_update(UpdaterConfig const&, AppcastItem const&, Path const& archive,
                                        EventSender const&, std::stop_token cancel);

} // namespace updater
