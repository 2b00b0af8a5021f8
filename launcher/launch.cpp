#include "launcher/launch.h"

#include "system/files.h"
#include "system/folders.h"
#include "system/process.h"
#include "updater/manifest.h"

namespace launcher {
namespace {

using namespace updater;

constexpr auto error_log = "ombrivantel-launch-error.log";

UpdateResult<> start_client(std::vector<std::string> const& arguments)
{
    auto const self = folders::executable();
    if (self.empty())
        return fail(UpdateError::io_at("launcher", os_error(ENOENT)));
    auto const manifest = TRY(read_manifest(self.parent_path()));

    auto const active = TRY(validate_executable_path(manifest.executable, self));
    if (start_successor(active, arguments))
        return {};

    if (!manifest.previous_executable)
        return refuse(UpdateError::Install, "the active application failed to launch and no rollback is available");
    auto const previous = TRY(validate_executable_path(*manifest.previous_executable, self));
    if (auto const started = start_successor(previous, arguments); !started)
        return refuse(UpdateError::Install, "rollback launch: " + started.error().text);
    return {};
}

} // namespace

int launch_active_version(std::vector<std::string> const& arguments)
{
    auto const started = start_client(arguments);
    if (!started)
        files::replace(error_log, as_bytes(started.error().to_string()));
    return started ? EXIT_SUCCESS : EXIT_FAILURE;
}

} // namespace launcher
