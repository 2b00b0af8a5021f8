#pragma once

#include "system/clock.h"
#include "system/environment.h"
#include "system/net/certificates.h"
#include "system/url.h"
#include "updater/error.h"
#include "updater/platform.h"

namespace updater {

/// How long the engine waits for others.
struct Patience {
    Duration next_byte = 60s;
    Duration agent_status = 60s;
    Duration agent_end = 10s;
};

/// All that the engine knows of its installation and its publisher. It never changes.
struct UpdaterConfig {
    Url feed_url;
    std::string public_key; ///< Ed25519, in base64.
    std::string current_version;
    std::string current_build; ///< What offers are compared with: the patch number alone.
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

/// What a client is told of itself.
struct ClientFacts {
    std::string feed_address;
    std::string public_key;
    std::string current_version;
    std::string app_name;
    std::string application_id;
};

/// Works the installation out from where the client's program lies. Looks at no file and makes no folder.
UpdateResult<UpdaterConfig> resolve_update_paths(ClientFacts const&, Path const& executable, Environment const&);

} // namespace updater
