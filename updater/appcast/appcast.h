#pragma once

#include "system/url.h"
#include "updater/error.h"
#include "updater/platform.h"

namespace updater {

/// An archive as the feed describes it.
struct AppcastArtifact {
    Url url;
    std::uint64_t content_length = 0;
    std::string ed25519_signature;     ///< In base64.
    std::optional<std::string> sha256; ///< In hexadecimal digits.
};

/// One offer. Nobody has vouched for its texts: only the archive is signed.
struct AppcastItem {
    std::string title;
    std::string display_version; ///< What people see.
    std::string version;         ///< What is compared with the running build.
    std::optional<std::string> minimum_system_version;
    std::string notes;
    std::string notes_format;
    AppcastArtifact artifact;
};

/// The offers that have an archive for the platform; there is at least one.
UpdateResult<std::vector<AppcastItem>> parse_appcast(std::string_view feed, UpdatePlatform);

/// The newest that is newer than the running build and fits the system; of equals the last. Null if there is none.
AppcastItem const* select_update_item(std::vector<AppcastItem> const&, std::string_view current_build,
                                      std::optional<std::string> const& system_version);

} // namespace updater
