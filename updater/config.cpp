/*
 * Builds the configuration of the update engine from what the client says about itself, the path
 * of its program and the environment. The installation root, the cache folder and the feed address
 * are derived in that order, and the first that fails decides the error.
 */
#include "updater/config.h"

#include "system/folders.h"
#include "system/strings.h"
#include "updater/appcast/versions.h"
#include "updater/manifest.h"

namespace updater {
namespace {

using enum UpdateError::Kind;

// For "/opt/o/versions/0.1.37/app" the root is "/opt/o"; for "/opt/app", which has no versions
// folder, it is "/opt".
UpdateResult<Path> install_root_of(Path const& executable)
{
    if (executable.empty())
        return fail(UpdateError::io_at("current executable", os_error(ENOENT)));
    // A bare "app" has no parent path, and "/opt/" has no file name.
    if (!executable.has_parent_path() || !executable.has_filename())
        return refuse(Install, "current executable has no parent directory");

    auto const folder = executable.parent_path();
    auto const above = folder.parent_path();
    // Only the folder two levels above the program counts, so "/opt/versions/app" has the root
    // "/opt/versions".
    if (!strings::equal_ignoring_ascii_case(above.filename().string(), versions_folder))
        return folder;
    // A relative path such as "versions/1/app" has nothing above the versions folder that could be
    // the root.
    if (!above.has_parent_path())
        return refuse(Install, "versioned installation root is invalid");
    return above.parent_path();
}

} // namespace

UpdateResult<UpdaterConfig> resolve_update_paths(ClientFacts const& client, Path const& executable,
                                                 Environment const& environment)
{
    auto const& platform = facts_of(running_platform);
    auto const root = TRY(install_root_of(executable));
    auto const cache = folders::user_cache(environment);
    if (!cache)
        return refuse(Install, std::string(platform.system_name) + " cache directory is unavailable");
    auto const feed_url = Url::parse(client.feed_address);
    if (!feed_url)
        return refuse(InvalidFeed, "invalid feed URL: " + feed_url.error().text);

    // The launcher and the agent are expected in the root itself, not in the folder of one
    // version. Fields not named here keep the defaults of UpdaterConfig.
    return UpdaterConfig{
        .feed_url = *feed_url,
        .public_key = client.public_key,
        .current_version = client.current_version,
        .current_build = build_of(client.current_version),
        .app_name = client.app_name,
        .application_id = client.application_id,
        .install_root = root,
        .launcher_path = root / platform.file_of(program::launcher),
        .cache_directory = *cache / client.application_id / "Updater",
        .agent_path = root / platform.file_of(program::agent),
    };
}

} // namespace updater
