#include "update_agent/agent.h"

#include "system/files.h"
#include "system/process.h"
#include "system/strings.h"
#include "system/watched_process.h"
#include "update_agent/incoming_version.h"
#include "update_agent/kept_profile.h"
#include "updater/working_folders.h"

#include <cstdio>

namespace update_agent {
namespace {

using namespace updater;

constexpr Duration launcher_patience = 60s;
constexpr auto error_log = "install-error.log";
constexpr std::string_view keep_profile_option = "--keep-profile";

/// An update that is ready to be installed once the client has ended.
struct Job {
    Path session;
    InstallPlan plan;
    WatchedProcess client;
    IncomingVersion version;
};

UpdateResult<Job> prepare(std::vector<std::string_view> const& command_line)
{
    if (command_line.size() != 3 || command_line[1] != install_plan_option)
        return refuse(UpdateError::Install, "usage: ombrivantel-updater-agent --install-plan FILE");
    Path const plan_file = command_line[2];
    auto plan = TRY(read_install_plan(plan_file));
    auto client = WatchedProcess::find(plan.parent_pid);
    if (!client)
        return refuse(UpdateError::Install, "find the client: " + client.error().text);
    auto version = TRY(IncomingVersion::unpack(plan, client->program()));
    return Job{plan_file.parent_path(), std::move(plan), *std::move(client), std::move(version)};
}

/// Prints the status line. Returns false if the client is gone.
bool tell_client(std::string_view status)
{
    return std::puts(strings::replace_all(status, "\n", " ").c_str()) >= 0 && std::fflush(stdout) == 0;
}

/// The reason without "installation failed: ", which the client adds.
std::string reason_of(UpdateError error)
{
    return error.kind == UpdateError::Install ? error.detail : error.to_string();
}

UpdateResult<> relaunch(Path const& launcher)
{
    // The output of this process is a pipe to the client that has ended. A new client that inherited the pipe would be
    // killed by its first write.
    auto process = TRY(at(launcher, Process::start({.program = launcher, .output = Command::Output::Discarded})));
    if (TRY(at(launcher, process.wait(launcher_patience))) != 0)
        return refuse(UpdateError::Install, "the launcher could start no client");
    return {};
}

void tidy_cache(Job const& job)
{
    auto const cache = job.session.parent_path().parent_path();
    remove_staging_folder(job.plan.staging_directory, cache / staging_folder);
    remove_staging_folder(job.session, cache / sessions_folder);
}

UpdateResult<> install(Job& job)
{
    TRY(at("the client's process", job.client.wait_for_end()));
    auto const activated = std::move(job.version).activate(job.client.program());
    // Relaunches even after a failure: the user has lost a running client, and the old version still starts.
    auto const relaunched = relaunch(job.plan.relaunch_path);
    return activated ? relaunched : activated;
}

int keep_profile(Path const& former_resources, Path const& new_resources)
{
    auto const kept = keep_service_profile(former_resources, new_resources);
    if (!kept)
        std::fprintf(stderr, "%s\n", kept.error().to_string().c_str());
    return kept ? EXIT_SUCCESS : EXIT_FAILURE;
}

} // namespace

int run(std::vector<std::string_view> const& command_line)
{
    if (command_line.size() == 4 && command_line[1] == keep_profile_option)
        return keep_profile(command_line[2], command_line[3]);

    auto job = prepare(command_line);
    if (!job) {
        tell_client(std::string(agent_error) + reason_of(job.error()));
        return EXIT_FAILURE;
    }
    if (!tell_client(agent_ready))
        return EXIT_FAILURE;

    if (auto const installed = install(*job); !installed) {
        files::replace(job->session / error_log, as_bytes(installed.error().to_string()));
        return EXIT_FAILURE;
    }
    tidy_cache(*job);
    return EXIT_SUCCESS;
}

} // namespace update_agent
