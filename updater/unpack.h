#pragma once

#include "system/bytes.h"
#include "updater/error.h"
#include "updater/platform.h"

#include <functional>
#include <stop_token>

namespace updater {

using UnpackProgress = std::function<void(std::uint64_t bytes_done, std::uint64_t total)>;

/// Unpacks a verified ZIP archive into an empty folder, and writes nothing outside that folder. Creates only regular
/// files and folders, and of a file's mode keeps only the executable bit. After a failure, the files unpacked so far
/// remain.
UpdateResult<> unpack_archive(
    ByteView archive, Path const& folder, UpdatePlatform, std::stop_token cancel = {},
    UnpackProgress = [](std::uint64_t, std::uint64_t) {});

} // namespace updater
