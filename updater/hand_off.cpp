/*
 * Starts a copy of the update agent with a written install plan and decides from its first line of
 * output whether it has taken over. The copy and the plan go into a new session folder and must
 * both be there before the process starts. An agent that reports readiness is detached and
 * outlives the call. After any other status, or a cancellation, the call returns an error and the
 * agent isn't detached.
 */
#include "updater/hand_off.h"

#include "system/process.h"
#include "system/random.h"
#include "system/unicode.h"
#include "system/watched_process.h"
#include "updater/install_plan.h"
#include "updater/working_folders.h"

#include <fmt/core.h>

namespace updater {
namespace {

using enum UpdateError::Kind;

// Fills the place of a file name in I/O errors, since the agent's output is a pipe without a path.
constexpr auto status_path = "updater agent status";

// Gathers all that the agent gets to know about the update. The nonce is new for each attempt: 24
// random bytes, written as 48 hex digits. The process ID is that of the client, whose end the
// agent waits for.
InstallPlan plan_for(UpdaterConfig const& config, StagedUpdate const& staged)
{
    return {
        .nonce = to_hex(secure_random().bytes<24>()),
        .app_name = config.app_name,
        .application_id = config.application_id,
        .platform = std::string(facts_of(config.platform).key),
        .version = staged.item.display_version,
        .build = staged.item.version,
        .archive_path = staged.archive_path,
        .staging_directory = staged.staging_directory,
        .install_source = staged.install_source,
        .install_target = config.install_root,
        .relaunch_path = config.launcher_path,
        .parent_pid = own_process_id(),
        .public_key = config.public_key,
        .artifact = InstallPlanArtifact::from_artifact(staged.item.artifact),
    };
}

UpdateResult<Path> copy_agent(UpdaterConfig const& config, Path const& session)
{
    auto const copy = session / facts_of(config.platform).file_of(program::agent);
    // The message names the source of the copy, so a missing agent can be found.
    if (std::error_code error; !copy_file(config.agent_path, copy, error))
        return refuse(Install, fmt::format("copy updater agent from {}: {}", config.agent_path.string(),
                                           os_error(error.value()).text));
    return copy;
}

/// Returns an empty line if the agent closes its output or prints nothing in time.
UpdateResult<std::string> read_status(Process& agent, Duration patience)
{
    auto line = agent.read_line(patience);
    // Silence and a closed output aren't I/O errors here. They become an empty status, which the
    // caller then treats as an agent that isn't ready. Other read errors are passed on.
    if (!line && (line.error().is_closed() || line.error().is_timeout()))
        return "";
    if (line && !unicode::is_valid(*line))
        line = fail("stream did not contain valid UTF-8");
    // Trimming makes " READY \r" count as "READY".
    return std::string(unicode::trim(TRY(at(status_path, std::move(line)))));
}

UpdateResult<> await_readiness(Process& agent, Patience const& patience, std::stop_token cancel)
{
    // The agent installs nothing while the client runs, so it may be killed at any moment.
    std::stop_callback const stop_agent(cancel, [&agent] { agent.kill(); });
    // A cancellation kills the agent, which closes its output and so ends this read before the
    // time is up.
    auto const status = TRY(read_status(agent, patience.agent_status));
    if (status == agent_ready)
        return {};
    // An agent that has reported an error gets a moment to end by itself before it is killed.
    if (!agent.wait(patience.agent_end))
        agent.kill();
    // The text after the prefix becomes the message, so "ERROR:disk full" gives "installation
    // failed: disk full".
    return refuse(Install, status.starts_with(agent_error) ? status.substr(agent_error.size())
                                                           : "the updater agent did not become ready");
}

} // namespace

UpdateResult<> hand_off_install(UpdaterConfig const& config, StagedUpdate const& staged, std::stop_token cancel)
{
    auto const session = config.cache_directory / sessions_folder / random_hex_id();
    TRY(make_folder(session.parent_path()));
    TRY(make_folder(session));
    auto const copy = TRY(copy_agent(config, session));
    auto const plan = TRY(write_install_plan(plan_for(config, staged), session));
    // The status is read from the piped output. Whatever the agent writes to its error stream is
    // dropped and can't count as a status.
    Command const command{.program = copy,
                          .arguments = {std::string(install_plan_option), plan},
                          .output = Command::Output::Piped,
                          .errors = Command::Output::Discarded};
    auto agent = TRY(at(copy, Process::start(command)));

    auto const readiness = await_readiness(agent, config.patience, cancel);
    // Must come before the result is used: a killed agent looks like one that didn't become ready,
    // and a cancellation may also arrive just after the agent has reported READY.
    if (cancel.stop_requested())
        return refuse(Cancelled);
    // Detaching lets the agent go on after `agent` is destroyed, so it is done only on success.
    if (readiness)
        std::move(agent).detach();
    return readiness;
}

} // namespace updater
