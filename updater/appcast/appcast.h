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

/// An offered update. Its texts are untrusted, since only the archive is signed.
struct AppcastItem {
    std::string title;
    std::string display_version; ///< The version shown to users.
    std::string version;         ///< The build number, compared with the running build.
    std::optional<std::string> minimum_system_version;
    std::string notes;
    std::string notes_format;
    AppcastArtifact artifact;
};

/// Returns the offers that have an archive for the platform. Fails if there is none.
UpdateResult<std::vector<AppcastItem>> parse_appcast(std::string_view feed, UpdatePlatform);

/// Returns the newest item that is newer than the running build and supports the system, or null if there is none. Of
/// equal versions, the last one wins.
AppcastItem const* select_update_item(std::vector<AppcastItem> const&, std::string_view current_build,
                                      std::optional<std::string> const& system_version);

} // namespace updater
