/*
 * Runs the hand-off with shell scripts in place of the update agent and checks the plan they get,
 * the statuses that are accepted and the fate of agents that don't become ready. The fixture
 * resolves its paths below a temporary home folder and describes a staged update that doesn't
 * exist on disk, since the hand-off merely writes those paths into the plan. The last test goes
 * through a whole engine to show that a failed hand-off can be repeated.
 */
#include "updater/hand_off.h"

#include "system/files.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"
#include "system/watched_process.h"
#include "updater/install_plan.h"
#include "updater/testing/test_engine.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace updater {
namespace {

using namespace testing;

std::string const not_ready = "installation failed: the updater agent did not become ready";

class HandOff : public Test {
protected:
    // Makes `script` the installed agent and returns the text of the outcome. Later calls replace
    // the script, so one fixture can try many agents.
    std::string with_agent(std::string_view script, std::stop_token cancel = {})
    {
        write_script(config.agent_path, script);
        return error_text(hand_off_install(config, staged, std::move(cancel)));
    }

    /// A script that stores its process ID in `id_file`, runs the `first` command and then never ends.
    std::string lingering(std::string_view first) const
    {
        // The ID is written to another file and then renamed, so a reader that finds `id_file`
        // sees the whole number. `exec` lets `sleep` take over the shell's process ID, so the
        // stored ID stays right until the agent is killed.
        return fmt::format("echo $$ > {0}.part; mv {0}.part {0}; {1}; exec sleep 1000", id_file.string(), first);
    }

    bool agent_runs() const
    {
        // A missing or unreadable file gives an empty text, which isn't a number and so counts as
        // no running agent.
        auto const id =
            strings::parse_integer<std::uint32_t>(strings::trim_ascii(files::read_text(id_file).value_or("")));
        return id && WatchedProcess::find(*id);
    }

    TemporaryFolder folder;
    Path id_file = folder / "id";
    // The made-up HOME puts the cache at `.cache/id/Updater` below the temporary folder, away from
    // the user's real one.
    UpdaterConfig config =
        must(resolve_update_paths({"https://feed.test/", "KEY=", "0.1.37", "Ombrivantel", "id"},
                                  folder / "root/ombrivantel-app", ::Environment({{"HOME", folder.path()}})));
    // The quotes and the umlaut show that paths reach the plan correctly escaped and as UTF-8.
    StagedUpdate staged{{.display_version = "0.1.38", .version = "38", .artifact = {config.feed_url, 5, "SIG="}},
                        "/a \"b\".zip",
                        "/stäging",
                        "/stäging/app",
                        must(FileLock::wait_for(folder.path()))};
};

TEST_F(HandOff, StartsACopyOfTheAgentWithTheInstallPlan)
{
    auto const seen = folder / "seen";
    // The script notes its own path and arguments and copies the plan, whose path is the second
    // argument. If this run fails, the files that are read below don't exist, hence the assertion.
    ASSERT_EQ(with_agent(fmt::format(R"(echo "$0 $*" > {0}; cp "$2" {0}.json; echo READY)", seen.string())),
              "(no error)");

    // Both the agent's own path and the plan's path must lie in a session folder named with 24 hex
    // digits, not in the install folder.
    auto const session = (folder / ".cache/id/Updater/Sessions/[0-9a-f]{24}").string();
    EXPECT_THAT(
        must(files::read_text(seen)),
        MatchesRegex(fmt::format("{0}/ombrivantel-updater-agent --install-plan {0}/install-plan.json\n", session)));

    // The nonce differs in each run, so it is read back from the plan, checked for its form and
    // then put into the expected text.
    auto const nonce = must(read_install_plan(folder / "seen.json")).nonce;
    EXPECT_THAT(nonce, MatchesRegex("[0-9a-f]{48}"));
    // The plan is compared as a whole, so added, renamed or reordered fields show up here.
    // `sha256` is null because the staged artifact has no digest.
    EXPECT_EQ(must(files::read_text(folder / "seen.json")),
              fmt::format(R"({{"schema":1,"nonce":"{0}","app_name":"Ombrivantel","application_id":"id",)"
                          R"("platform":"linux-x86_64","version":"0.1.38","build":"38","archive_path":"/a \"b\".zip",)"
                          R"("staging_directory":"/stäging","install_source":"/stäging/app","install_target":"{1}",)"
                          R"("relaunch_path":"{1}/Ombrivantel","parent_pid":{2},"public_key":"KEY=",)"
                          R"("artifact":{{"url":"https://feed.test/","content_length":5,"ed25519_signature":"SIG=",)"
                          R"("sha256":null}},"fallback_progress_delay_ms":700}})",
                          nonce, config.install_root.string(), own_process_id()));
}

TEST_F(HandOff, AcceptsOnlyReadyAsTheStatus)
{
    // Only the first line counts, with blanks around it removed and upper and lower case
    // distinguished. An empty first line is already an answer, so the READY after it comes too
    // late. Text after "ERROR:" is kept as it is, with its leading blank. Octal 377 is the byte
    // 0xff, which can't occur in UTF-8.
    std::pair<char const*, std::string> const cases[] = {
        {R"(printf ' READY \r\nmore')", "(no error)"},
        {"printf READY", "(no error)"},
        {"echo ready", not_ready},
        {"echo READY.", not_ready},
        {"echo; echo READY", not_ready},
        {"echo READY >&2", not_ready},
        {"echo Error:x", not_ready},
        {"echo 'ERROR: disk full'", "installation failed:  disk full"},
        {"echo ERROR:", "installation failed: "},
        {R"(printf '\377')", "I/O error at updater agent status: stream did not contain valid UTF-8"},
    };
    for (auto const& [script, outcome] : cases)
        EXPECT_EQ(with_agent(script), outcome) << script;
}

TEST_F(HandOff, ReportsAgentsThatCannotStartAndPlansThatCannotBeWritten)
{
    // No agent has been written yet, so the copy fails before any process is started.
    EXPECT_EQ(error_text(hand_off_install(config, staged, {})), "installation failed: copy updater agent from " +
                                                                    config.agent_path.string() +
                                                                    ": No such file or directory (os error 2)");

    // This file can be copied but not executed, so the failure comes from starting the copy and
    // names the path in the session folder.
    write_file(config.agent_path, "no program");
    EXPECT_THAT(error_text(hand_off_install(config, staged, {})),
                MatchesRegex(R"(I/O error at .*/Sessions/.*/ombrivantel-updater-agent: .* \(os error 13\))"));

    // JSON can't hold the byte 0xff, so the plan is refused before the agent starts. The script
    // itself would have reported READY.
    staged.install_source = "/\xff";
    EXPECT_EQ(with_agent("echo READY"), "serialization failed: path contains invalid UTF-8 characters");
}

TEST_F(HandOff, KillsTheAgentAfterACancellationAnErrorOrATimeout)
{
    std::stop_source cancel;
    // The hand-off blocks this thread, so another one cancels it. It waits for the ID file first,
    // to be sure that the agent is already running.
    std::jthread const user([&] {
        eventually("the agent", [&] { return files::exists(id_file); });
        cancel.request_stop();
    });
    EXPECT_EQ(with_agent(lingering("true"), cancel.get_token()), "the update operation was cancelled");
    EXPECT_FALSE(agent_runs());

    // This agent reports its error at once but doesn't end, so it is killed after 50 ms. The
    // reported error must survive that.
    config.patience.agent_end = 50ms;
    EXPECT_EQ(with_agent(lingering("echo ERROR:no")), "installation failed: no");
    EXPECT_FALSE(agent_runs());

    // With no output at all, the wait for a status ends after 200 ms and the wait for the agent's
    // end after another 50 ms.
    config.patience.agent_status = 200ms;
    EXPECT_EQ(with_agent(lingering("true")), not_ready);
    EXPECT_FALSE(agent_runs());
}

TEST(FailedHandOff, CanBeRetried)
{
    TestRelease const release;
    TestEngine engine(release.public_key());
    engine.publish(release, release.pack());
    EXPECT_EQ(engine.outcome_of(UpdateCommand::Check), "available");
    EXPECT_EQ(engine.outcome_of(UpdateCommand::Proceed), "ready");

    // The error leaves the staged update selected, so the next `Proceed` tries the hand-off again
    // without another check or download.
    write_script(engine.config().agent_path, "echo 'ERROR:disk full'");
    EXPECT_EQ(engine.outcome_of(UpdateCommand::Proceed), "installation failed: disk full");
    write_script(engine.config().agent_path, "echo READY");
    EXPECT_EQ(engine.outcome_of(UpdateCommand::Proceed), "installing");
}

} // namespace
} // namespace updater
