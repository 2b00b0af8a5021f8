/*
 * Runs the real agent program against a temporary installation of 0.1.37 and a signed release of
 * 0.1.38. The fixture writes an install plan to a file, starts the agent with it and reads its
 * answer: a line `READY` while the client still runs, or a line that starts with `ERROR:` and exit
 * status 1. After `READY`, the test ends the client and the agent finishes the update. Results are
 * read from the manifest, the folders and what the launcher starts. Some tests run the agent under
 * `strace`, which injects a signal at a chosen system call.
 */
#include "system/files.h"
#include "system/folders.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"
#include "updater/install_plan.h"
#include "updater/manifest.h"
#include "updater/testing/test_installation.h"
#include "updater/testing/test_release.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

#include <csignal>
#include <fstream>

namespace update_agent {
namespace {

using namespace updater;
using namespace testing;
namespace fs = std::filesystem;

constexpr Duration patience = hang_limit;

// The client is a `sleep` process whose id goes into the plan, so a test decides when the agent
// sees it end. Tests change `plan` or `release` before they start an agent.
class Agent : public Test {
protected:
    Agent()
    {
        // The new client is a script: it prints its version for `launch`, and creates `started` so
        // that a test can see that it ran.
        release.add_signed_script("app/ombrivantel-app", fmt::format("echo 0.1.38; touch {}", started.string()));
        write_file(release / "app/resources/font", "sound");
        pack();
        // The copy that the client would have unpacked differs from the archive. A test that finds
        // `sound` in the installation therefore knows that the files came from the archive.
        write_file(Path(plan.install_source) / "resources/font", "tampered with");
    }

    // Describes the new archive in the plan as well, so its length, hash and signature match
    // again. Call it after each change to `release` that the agent should accept as the signed
    // archive.
    void pack()
    {
        auto const archive = release.pack();
        write_file(plan.archive_path, as_text(archive));
        plan.artifact = InstallPlanArtifact::from_artifact(release.describe(archive));
    }

    /// `wrapper` holds arguments for `env` that precede the command line of the agent, such as `strace`.
    Process start_agent(std::vector<std::string> wrapper = {})
    {
        // The id is taken anew for each agent, since `install` replaces the client. Each plan also
        // gets its own numbered session folder, so two agents never share a file.
        plan.parent_pid = client.id();
        auto const file = must(write_install_plan(plan, cache / "Sessions" / std::to_string(++sessions)));
        auto const agent = folders::executable().replace_filename("ombrivantel-updater-agent");
        wrapper.insert(wrapper.end(), {agent, "--install-plan", file});
        return must(Process::start({.program = "env", .arguments = wrapper, .output = Command::Output::Piped}));
    }

    // Runs a whole update that must succeed. The client is replaced only after `READY`, because
    // the agent waits for the old one to end; the new one is the parent for the next update.
    void install()
    {
        auto agent = start_agent();
        ASSERT_EQ(must(agent.read_line(patience)), "READY");
        client = start_client();
        ASSERT_EQ(must(agent.wait(patience)), 0);
    }

    static Process start_client(Path const& program = "sleep") { return must(Process::start({program, {"1000"}})); }

    std::pair<std::string, std::string> manifest() const
    {
        auto const read = must(read_manifest(installation.root()));
        return {read.executable, read.previous_executable.value_or("")};
    }

    TestInstallation installation;
    TestRelease release;
    TemporaryFolder cache;
    Path started = cache / "started";
    Process client = start_client();
    int sessions = 0;
    // The initializers read `installation`, `release` and `cache`, so these must stay declared
    // above `plan`.
    InstallPlan plan{.platform = "linux-x86_64",
                     .version = "0.1.38",
                     .archive_path = cache / "Downloads/update.zip",
                     .staging_directory = cache / "Staging/38",
                     .install_source = cache / "Staging/38/app",
                     .install_target = installation.root(),
                     .relaunch_path = installation.launcher(),
                     .public_key = release.public_key()};
};

TEST_F(Agent, InstallsTheSignedFilesAfterTheClientHasEnded)
{
    auto agent = start_agent();
    ASSERT_EQ(must(agent.read_line(patience)), "READY");
    // The first agent has unpacked and holds the lock while it waits for the client, so the second
    // is turned away at once. The launcher still starts 0.1.37, since the manifest hasn't been
    // touched yet.
    EXPECT_EQ(must(start_agent().read_line(patience)), "ERROR:another update is being installed");
    EXPECT_EQ(installation.launch(), "0.1.37");

    client.kill();
    EXPECT_EQ(must(agent.wait(patience)), 0);
    eventually("the new client", [&] { return files::exists(started); });
    EXPECT_THAT(manifest(), Pair("versions/0.1.38/ombrivantel-app", "versions/0.1.37/ombrivantel-app"));
    EXPECT_EQ(files::read_text(installation.root() / "versions/0.1.38/resources/font"), "sound");
    // Also proves that `incoming~` is gone, since its name doesn't start with the common prefix of
    // the two versions.
    EXPECT_THAT(names_below(installation.root() / "versions"), Each(StartsWith("0.1.3")));
    EXPECT_THAT(names_below(cache.path()), Not(Contains(AnyOf("Staging/38", "Sessions/1"))));
}

TEST_F(Agent, RefusesInvalidUpdatesWithoutChangingTheInstallation)
{
    auto const before = names_below(installation.root());
    auto const sound = plan;
    // Starts an agent with the plan as just changed, and then restores the sound plan, so that
    // each case has a single defect.
    auto const refusal = [&] {
        auto agent = start_agent();
        auto const line = must(agent.read_line(patience));
        EXPECT_EQ(must(agent.wait(patience)), 1);
        EXPECT_EQ(names_below(installation.root()), before);
        plan = sound;
        return line;
    };

    plan.schema = 2;
    EXPECT_EQ(refusal(), "ERROR:the install plan schema is unsupported");
    // The line break comes back as a space, which keeps the error on the one line that the client
    // reads.
    plan.platform = "mac\nos";
    EXPECT_EQ(refusal(), "ERROR:the update is for mac os");
    plan.version = "..";
    EXPECT_THAT(refusal(), EndsWith(R"(version ".." cannot name a folder)"));
    plan.install_target = cache.path();
    EXPECT_EQ(refusal(), "ERROR:" + cache.path().string() + " is no installation: it has no current.json");

    // The archive itself is signed again by `pack`, so only the check of the unpacked files can
    // refuse this release.
    fs::remove(release / "app/Ombrivantel.sig");
    pack();
    EXPECT_THAT(refusal(), HasSubstr("/Ombrivantel does not have a valid Ed25519 signature"));

    // `refusal` has put back the description of the first archive. Packing again makes length and
    // hash fit the file, so that the old signature is the only thing wrong.
    pack();
    plan.artifact.ed25519_signature = sound.artifact.ed25519_signature;
    EXPECT_THAT(refusal(), EndsWith("Verification equation was not satisfied"));
    EXPECT_FALSE(files::exists(started));
}

TEST_F(Agent, IgnoresWritesToTheArchiveAfterItsVerification)
{
    // `strace` stops the agent when it creates the folder to unpack into.
    auto agent = start_agent({"ASAN_OPTIONS=detect_leaks=0", "strace", "-D", "-o", "/dev/null", "-e",
                              "inject=/^mkdir(at)?$:signal=STOP:when=1"});
    // The signal arrives once the first `mkdir` is done, so the folder exists and the archive has
    // already been verified. With `-D`, `strace` isn't the parent of the agent, and `agent.id()`
    // is the agent itself, which `SIGCONT` must reach.
    eventually("the folder", [&] { return files::exists(installation.root() / "versions/incoming~"); });
    write_file(release / "app/resources/font", "forged");
    // Overwrites the existing file in place instead of putting another file under its name, so an
    // agent that read the archive again would unpack `forged`.
    std::ofstream(plan.archive_path) << as_text(release.pack());
    kill(static_cast<pid_t>(agent.id()), SIGCONT);

    EXPECT_EQ(must(agent.read_line(patience)), "READY");
    client.kill();
    EXPECT_EQ(must(agent.wait(patience)), 0);
    EXPECT_EQ(files::read_text(installation.root() / "versions/0.1.38/resources/font"), "sound");
}

TEST_F(Agent, EveryUpdateGetsANewFolderBelowVersions)
{
    // Slashes become underscores, so the name can't lead out of `versions`: `../../x` gives
    // `.._.._x`.
    plan.version = "../../x";
    install();
    EXPECT_EQ(manifest().first, "versions/.._.._x/ombrivantel-app");

    plan.version = "0.1.37";
    install();
    EXPECT_THAT(manifest(), Pair("versions/0.1.37-2/ombrivantel-app", "versions/.._.._x/ombrivantel-app"));
    // The manifest no longer names this folder, yet the old client in it must still run unchanged.
    EXPECT_EQ(run_tool(installation.root() / "versions/0.1.37/ombrivantel-app", {}), "0.1.37\n");
}

TEST_F(Agent, KeepsTheWorkingClientAsPreviousAfterARollback)
{
    auto const working = installation.root() / "versions/0.1.37/ombrivantel-app";
    copy_file("/bin/sleep", working, fs::copy_options::overwrite_existing);
    // The manifest calls the broken version active and 0.1.37 previous, while the running client
    // is 0.1.37. That is the state after a rollback, so the update must not record the broken
    // version as the one to fall back on.
    installation.set_manifest(R"([1,"versions/broken/ombrivantel-app","versions/0.1.37/ombrivantel-app"])");
    client = start_client(working);
    install();
    EXPECT_THAT(manifest(), Pair("versions/0.1.38/ombrivantel-app", "versions/0.1.37/ombrivantel-app"));
}

TEST_F(Agent, KeepsProfileValuesThatWereEditedOrThatTheReleaseLeavesEmpty)
{
    auto const former = installation.root() / "versions/0.1.37/resources";
    // These values are the same in the shipped and the installed file, so they count as unedited.
    // `changed` and `emptied` differ between the two and count as edited, even though one of them
    // is now empty.
    std::string const built_in = "front_door_host = mine\nfront_door_port = 2000\ntrusted_roots = mine.pem\n"
                                 "update_public_key = old\nwithdrawn = old\n";
    write_file(former / "service-profile.shipped", built_in + "changed = shipped\nemptied = shipped\n");
    write_file(former / "service-profile.conf", built_in + "changed = mine\nemptied =\n");
    write_file(former / "mine.pem", "roots");
    write_file(release / "app/resources/service-profile.conf",
               "# changed = explained\nfront_door_host =\nfront_door_port = 1119\ntrusted_roots =\n\n"
               "update_public_key = new\nchanged = new\nemptied = new\nadded = new\n");
    pack();
    install();

    auto const kept = installation.root() / "versions/0.1.38/resources";
    // The port stays 2000 instead of 1119 because the release names no host. `withdrawn`
    // disappears since the release has no such line, and the commented line isn't taken for the
    // field `changed`.
    EXPECT_EQ(must(files::read_text(kept / "service-profile.conf")),
              "# changed = explained\nfront_door_host = mine\nfront_door_port = 2000\n"
              "trusted_roots = kept-roots.pem\n\nupdate_public_key = new\nchanged = mine\nemptied = \nadded = new\n");
    EXPECT_EQ(files::read_text(kept / "kept-roots.pem"), "roots");
}

TEST_F(Agent, InstallationStartsAfterTheAgentIsKilledAtAnyFileOperation)
{
    client.kill(); // A zombie process now: the agent finds it, and sees that it has ended.
    auto const root = installation.root();
    std::set<std::string> started_versions;
    for (std::string const call : {"mkdir", "unlink", "write", "fsync", "rename"}) {
        // Kills the agent at the first call of this kind, then at the second, and so on, until a
        // run has fewer such calls and ends with 0. Success at the first count fails the test,
        // since the agent would then never have made the call.
        for (int count = 1, status = -1; status != 0; ++count) {
            SCOPED_TRACE(fmt::format("{} number {}", call, count));
            installation.set_manifest(R"([1,"versions/0.1.37/ombrivantel-app",null])");
            // Frees the name, or the next run would install into `0.1.38-2`. An `incoming~` left
            // by a killed agent stays, so the next run has to cope with it.
            fs::remove_all(root / "versions/0.1.38");
            // LeakSanitizer doesn't work under `strace`.
            status = must(start_agent({"ASAN_OPTIONS=detect_leaks=0", "strace", "-o", "/dev/null", "-e",
                                       fmt::format("inject=/^{}(at)?$:signal=KILL:when={}", call, count)})
                              .wait(patience));
            ASSERT_THAT(status, AnyOf(count > 1 ? 0 : -1, 128 + SIGKILL));

            auto const version = installation.launch();
            ASSERT_THAT(version, AnyOf("0.1.37", "0.1.38"));
            EXPECT_EQ(version == "0.1.38", manifest().first == "versions/0.1.38/ombrivantel-app");
            EXPECT_TRUE(version == "0.1.37" || files::read_text(root / "versions/0.1.38/resources/font") == "sound");
            // The last run of each kind completes and always gives 0.1.38, so only killed runs may
            // count as proof that both outcomes occur.
            if (status != 0)
                started_versions.insert(version);
        }
    }
    EXPECT_EQ(started_versions.size(), 2u) << "the agent must be killed both before and after it replaces the manifest";
}

} // namespace
} // namespace update_agent
