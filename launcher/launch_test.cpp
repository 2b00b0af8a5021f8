#include "system/files.h"
#include "system/testing/tools.h"
#include "updater/testing/test_installation.h"
#include "updater/testing/test_release.h"

#include <gmock/gmock.h>

namespace launcher {
namespace {

using namespace testing;

std::string const unsafe = "installation failed: the active executable path is unsafe";
std::string const former = R"("versions/0.1.37/ombrivantel-app")";

class Launcher : public Test {
protected:
    /// Both arguments are JSON values.
    std::string launch(std::string const& active, std::string const& previous = "null") const
    {
        installation.set_manifest(R"({"schema":1,"executable":)" + active + R"(,"previous_executable":)" + previous +
                                  "}");
        return installation.launch();
    }

    updater::TestInstallation installation;
};

TEST_F(Launcher, PassesArgumentsAndStandardInputToTheClient)
{
    EXPECT_EQ(installation.launch(), "0.1.37");
    EXPECT_EQ(installation.launch({"--protocol-viewer", "a \"b\" $c", ""}), R"(0.1.37[--protocol-viewer][a "b" $c][])");
    EXPECT_FALSE(files::exists(installation.elsewhere() / "ombrivantel-launch-error.log"));

    updater::write_script(installation.root() / "versions/0.1.37/ombrivantel-app", "cat");
    EXPECT_EQ(run_tool("sh", {"-c", R"(echo typed | "$0")", installation.launcher()}), "typed\n");
}

TEST_F(Launcher, RollsBackOnlyWhenTheActiveClientCannotBeStarted)
{
    auto const file = installation.root() / "new.exe";
    EXPECT_EQ(launch(R"("new.exe")", former), "0.1.37") << "missing";
    updater::write_file(file, "echo no program");
    EXPECT_EQ(launch(R"("new.exe")", former), "0.1.37") << "not executable";
    permissions(file, std::filesystem::perms::owner_all);
    EXPECT_EQ(launch(R"("new.exe")", former), "0.1.37") << "unknown executable format";

    updater::write_script(file, "echo failing; exit 3");
    EXPECT_EQ(launch(R"("new.exe")", former), "failing");
    EXPECT_EQ(launch(R"("new.exe")", R"("/never/checked")"), "failing");
    EXPECT_EQ(launch(R"("../new.exe")", former), unsafe);
}

TEST_F(Launcher, LogsWhyNoClientWasStarted)
{
    EXPECT_EQ(launch(R"("a.exe")"),
              "installation failed: the active application failed to launch and no rollback is available");
    EXPECT_EQ(launch(R"("a.exe")", R"("../b.exe")"), unsafe);
    EXPECT_EQ(launch(R"("a.exe")", R"("b.exe")"),
              "installation failed: rollback launch: No such file or directory (os error 2)");

    std::filesystem::remove(installation.root() / "current.json");
    EXPECT_EQ(installation.launch(), "I/O error at " + (installation.root() / "current.json").string() +
                                         ": No such file or directory (os error 2)");
}

TEST_F(Launcher, StartsOnlyAProgramBelowItsRootAndNeverItself)
{
    updater::write_script(installation.root() / "a/b.exe", "echo started");
    for (auto const* const path : {R"("a/b.exe")", R"("a\\.\\b.exe")", R"("a//b.exe/")"})
        EXPECT_EQ(launch(path), "started") << path;

    create_symlink(installation.launcher(), installation.root() / "link.exe");
    copy_file(installation.launcher(), installation.root() / "copy.exe");
    for (std::string const path : {"", "/a/b.exe", R"(\\a.exe)", R"(C:\\a.exe)", "C:a.exe", R"(\\\\host\\a.exe)",
                                   R"(a\\..\\a\\b.exe)", "./a/b.exe", "a/b.EXE", "a/b.exe.bak", ".exe",
                                   "a/ombrivantel-app2", R"(Ombrivantel\u0000.exe)", "Ombrivantel", "link.exe"})
        EXPECT_EQ(launch('"' + path + '"'), unsafe) << path;

    auto const log = installation.elsewhere() / "ombrivantel-launch-error.log";
    std::filesystem::remove(log);
    launch(R"("copy.exe")");
    EXPECT_EQ(files::read_text(log), unsafe);
}

TEST_F(Launcher, ReadsItsManifestStrictly)
{
    std::pair<std::string, std::string> const cases[] = {
        {R"( {"later":[{}],"executable":)" + former + R"(,"schema":1} )", "0.1.37"},
        {"[1," + former + ",null]", "0.1.37"},
        {"[2," + former + ",null]", "installation failed: the active-version manifest schema is unsupported"},
        {"[1]", "serialization failed: invalid length 1, expected struct CurrentVersion with 3 elements at .*"},
        {"{}", "serialization failed: missing field `schema` at .*"},
        {R"({"schema":1,"schema":1})", "serialization failed: duplicate field `schema` at .*"},
        {R"({"schema":-1})", "serialization failed: .*expected u32 at .*"},
        {R"({"executable":1})", "serialization failed: .*expected path string at .*"},
        {"[1," + former + ",null]x", "serialization failed: trailing characters at .*"},
        {"\xef\xbb\xbf{}", "serialization failed: .* at line 1 column 1"},
    };
    for (auto const& [manifest, outcome] : cases) {
        installation.set_manifest(manifest);
        EXPECT_THAT(installation.launch(), MatchesRegex(outcome)) << manifest;
    }
}

TEST_F(Launcher, LoadsNoHeavyLibrary)
{
    EXPECT_THAT(run_tool("ldd", {installation.launcher()}),
                AllOf(HasSubstr("libc."), Not(ContainsRegex("lib(curl|ssl|crypto|icu|zip|expat)"))));
}

} // namespace
} // namespace launcher
