#include "system/process.h"

#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <fcntl.h>
#include <gtest/gtest.h>

namespace {

constexpr auto piped = Command::Output::Piped;

TEST(Process, ArgumentsArriveUnchanged)
{
    auto process =
        must(Process::start({.program = "printf", .arguments = {"%s\n%s", "$(a); b", "*"}, .output = piped}));
    EXPECT_EQ(must(process.read_line(hang_limit)), "$(a); b");
    EXPECT_EQ(must(process.read_line(hang_limit)), "*");
    EXPECT_TRUE(process.read_line(hang_limit).error().is_closed());
    EXPECT_EQ(must(process.wait(hang_limit)), 0);
}

TEST(Process, GivenVariablesOverrideInheritedOnes)
{
    auto process = must(Process::start(
        {.program = "printenv", .arguments = {"PATH", "NOT_SET"}, .environment = {{"PATH", "/own"}}, .output = piped}));
    EXPECT_EQ(must(process.read_line(hang_limit)), "/own");
    EXPECT_EQ(must(process.wait(hang_limit)), 1);
}

TEST(Process, InheritsOnlyTheStandardStreams)
{
    // Some libraries open files like this, without O_CLOEXEC.
    Descriptor const inheritable(open("/dev/null", O_RDONLY));
    auto process =
        must(Process::start({.program = "test", .arguments = {"-e", fmt::format("/dev/fd/{}", inheritable.number())}}));
    EXPECT_EQ(must(process.wait(hang_limit)), 1);
}

TEST(Process, AFailureToStartIsReported)
{
    EXPECT_TRUE(Process::start({.program = "/no/such/program"}).error().is_not_found());
}

TEST(Process, RunsUntilItIsDestroyed)
{
    std::optional process = must(Process::start({.program = "cat", .input = "hello\n", .output = piped}));
    EXPECT_EQ(must(process->read_line(hang_limit)), "hello");
    EXPECT_TRUE(process->read_line(5ms).error().is_timeout());
    EXPECT_TRUE(process->wait(5ms).error().is_timeout());

    auto const entry = Path("/proc") / std::to_string(process->id());
    EXPECT_TRUE(files::exists(entry));
    process.reset();
    EXPECT_FALSE(files::exists(entry));
}

} // namespace
