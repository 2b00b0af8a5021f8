/*
 * Tests file replacement, folder lookup, protected storage, the sweep of temporary files and trace
 * output against the real file system. Each test that touches files has its own temporary folder,
 * so no state passes from one to another. Two tests use threads to provoke races: one reads a file
 * while it is being replaced, the other lets several threads ask for a key that doesn't exist yet.
 */
#include "system/files.h"

#include "system/clock.h"
#include "system/folders.h"
#include "system/protection.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"
#include "system/trace.h"

#include <gtest/gtest.h>

#include <future>

namespace {

using Refusal = UserProtection::Refusal;

auto entry_count(Path const& folder)
{
    // The empty braces become a default iterator, which marks the end. Entries of subfolders
    // aren't counted.
    return std::distance(std::filesystem::directory_iterator(folder), {});
}

TEST(Files, ReplaceIsAtomicAndLeavesNoTemporaryFile)
{
    TemporaryFolder const folder;
    auto const file = folder / "new/folder/file";
    // The two contents differ in length and letter, so a truncated or mixed file equals neither.
    // Both need several reads, which gives a replacement time to fall between them.
    std::string const contents[] = {std::string(50'000, 'a'), std::string(90'000, 'b')};
    EXPECT_TRUE(files::read(file).error().is_not_found());
    must(files::replace(file, as_bytes(contents[0])));

    auto writing = std::async([&] {
        for (int round = 0; round < 20; ++round)
            must(files::replace(file, as_bytes(contents[round % 2])));
    });
    while (writing.wait_for(0s) != std::future_status::ready) {
        auto const seen = must(files::read_text(file));
        ASSERT_TRUE(seen == contents[0] || seen == contents[1]);
    }
    // Passes on an exception from the writing thread, and ensures that the last temporary file is
    // finished before the count.
    writing.get();
    EXPECT_EQ(entry_count(file.parent_path()), 1);

    // The rename onto a folder fails after the temporary file has been written. The count of 1
    // shows that this file was removed all the same.
    EXPECT_EQ(error_text(files::replace(folder / "new/folder", {})), "Is a directory (os error 21)");
    EXPECT_EQ(entry_count(folder / "new"), 1);
}

TEST(Folders, AnEmptyVariableCountsAsUnset)
{
    auto const data = [](Environment::Variables variables) { return folders::user_data(Environment(variables)); };
    // The trailing slash of "/a/" must not be doubled in the result.
    EXPECT_EQ(data({{"APPDATA", "/a/"}, {"XDG_DATA_HOME", "/x"}}), "/a/Ombrivantel");
    EXPECT_EQ(data({{"APPDATA", ""}, {"XDG_DATA_HOME", "/x"}, {"HOME", "/h"}}), "/x/Ombrivantel");
    EXPECT_EQ(data({{"HOME", "/h"}}), "/h/.local/share/Ombrivantel");
    EXPECT_EQ(data({{"APPDATA", ""}}), std::nullopt);
}

TEST(Protection, DistinguishesPlainProtectedAndUnreadableContent)
{
    TemporaryFolder const folder;
    UserProtection const protection(folder.path());
    auto stored = must(protection.protect(as_bytes("ticket")));
    EXPECT_EQ(as_text(stored).find("ticket"), std::string::npos);
    EXPECT_EQ(as_text(protection.unprotect(stored).value()), "ticket");
    EXPECT_EQ(std::filesystem::status(folder / "protection.key").permissions(), std::filesystem::perms(0600));

    EXPECT_EQ(protection.unprotect(as_bytes("ticket")).error(), Refusal::NotProtected);
    // Content that was cut off still counts as protected, unlike the plain text above.
    EXPECT_EQ(protection.unprotect(std::span(stored).first(30)).error(), Refusal::Unreadable);
    auto changed = stored;
    changed.back() ^= 1;
    EXPECT_EQ(protection.unprotect(changed).error(), Refusal::Unreadable);

    // A damaged key makes older content unreadable, but new content must still survive a round
    // trip.
    must(files::replace(folder / "protection.key", as_bytes("damaged")));
    EXPECT_EQ(protection.unprotect(stored).error(), Refusal::Unreadable);
    EXPECT_TRUE(protection.unprotect(must(protection.protect(as_bytes("again")))));
}

TEST(Protection, ConcurrentThreadsCreateOneSharedKey)
{
    TemporaryFolder const folder;
    UserProtection const protection(folder.path());
    std::array<std::future<Bytes>, 6> racers;
    for (auto& racer : racers)
        racer = std::async([&] { return must(protection.protect(as_bytes("ticket"))); });
    // Waits for all threads before reading back. If a late thread replaced the key, values
    // protected with the earlier one would then fail.
    for (auto const& racer : racers)
        racer.wait();
    for (auto& racer : racers)
        EXPECT_TRUE(protection.unprotect(racer.get()));
}

TEST(Files, SweepRemovesOnlyTemporaryFilesOfDeadProcesses)
{
    TemporaryFolder const folder;
    // Linux assigns process ids far below this maximum, so no running process can have it.
    auto const dead = std::numeric_limits<pid_t>::max();
    // The flag tells whether the file survives. The last three stay because their writer is alive,
    // the leading dot is missing, or the name has no process id.
    std::pair<std::string, bool> const cases[] = {
        {fmt::format(".secret.bin.{}-0.tmp", dead), false},
        {fmt::format("below/.cookie.{}-12.tmp", dead), false},
        {fmt::format(".secret.bin.{}-0.tmp", getpid()), true},
        {fmt::format("notes.{}-0.tmp", dead), true},
        {".notes.tmp", true},
    };
    for (auto const& [name, stays] : cases)
        must(files::replace(folder / name, {}));
    files::sweep_temporaries(folder.path());
    for (auto const& [name, stays] : cases)
        EXPECT_EQ(files::exists(folder / name), stays) << name;
}

TEST(Trace, TheFileAndTheConsoleAreIndependent)
{
    TemporaryFolder const folder;
    Environment const to_file({{"OMBRIVANTEL_TRACE_FILE", folder / "log"}});
    // A folder can't be opened for writing, so the file output fails while the console must still
    // get its line.
    Environment const to_a_folder({{"OMBRIVANTEL_TRACE_FILE", folder.path()}});

    testing::internal::CaptureStderr();
    write_trace(to_file, TraceConsole::Off, "one");
    write_trace(to_file, TraceConsole::On, "");
    write_trace(to_a_folder, TraceConsole::On, "three");
    // "one" went to the file alone and "three" to the console alone. The empty message produces a
    // line in both.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "ombrivantel: \nombrivantel: three\n");
    EXPECT_EQ(must(files::read_text(folder / "log")), "ombrivantel: one\nombrivantel: \n");
}

} // namespace
