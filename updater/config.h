#pragma once

#include "system/clock.h"
#include "system/environment.h"
#include "system/net/certificates.h"
#include "system/url.h"
#include "updater/error.h"
#include "updater/platform.h"

namespace updater {

/// Timeouts of the update engine.
struct Patience {
    Duration next_byte = 60s;
    Duration agent_status = 60s;
    Duration agent_end = 10s;
};

/// What the update engine knows about the installation and the publisher. Never changes while the engine runs.
struct UpdaterConfig {
    Url feed_url;
    std::string public_key; ///< Ed25519, in base64.
    std::string current_version;
    std::string current_build; ///< Compared with the offered builds: the patch number of `current_version`.
    std::string app_name;
    std::string application_id;
    Path install_root;
    Path launcher_path;
    Path cache_directory;
    Path agent_path;
    std::optional<std::string> system_version;
    UpdatePlatform platform = running_platform;
    net::TrustRoots trust_roots;
    Patience patience;
};

/// What the client tells the updater about itself.
struct ClientFacts {
    std::string feed_address;
    std::string public_key;
    std::string current_version;
    std::string app_name;
    std::string application_id;
};

/// Derives the installation's folders from the path of the client's program, without accessing the file system.
UpdateResult<UpdaterConfig> resolve_update_paths(ClientFacts const&, Path const& executable, Environment const&);

} // namespace updater
