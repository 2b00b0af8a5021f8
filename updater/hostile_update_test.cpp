/*
 * Offers a real engine updates that are damaged, wrongly signed or built to write outside their
 * folder, and checks that each is refused with the expected message. Most tests change the release
 * folder or the packed bytes, publish the result and let the fixture check, download and stage it.
 * Archives are usually signed after the change, so that they pass the signature check and reach
 * the later check under test. For each attempt, the fixture also looks at where files were written
 * and whether a refused update can still be installed.
 */
#include "system/files.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "updater/testing/test_engine.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace updater {
namespace {

using enum UpdateCommand;
using Then = TestEngine::Then;
using namespace testing;
using namespace std::literals;
namespace fs = std::filesystem;

// There is no Content-Length, so the client learns the size of the body only from the bytes that
// arrive.
std::string const ok_head = "HTTP/1.1 200 OK\r\n\r\n";
std::string const invalid = "the update artifact is invalid: ";
std::string const not_signed =
    "the update signature is invalid: signature error: Verification equation was not satisfied";
std::string const incomplete = invalid + "Linux update is missing its application, launcher, or updater agent";

class HostileUpdate : public Test {
protected:
    /// Downloads and stages the offered update, and returns the outcome. Whatever the outcome, files may be written
    /// only to the folders for downloads and staging.
    std::string take()
    {
        EXPECT_EQ(engine.outcome_of(Check), "available");
        auto const outcome = engine.outcome_of(Proceed);
        // The nested optional groups let each parent folder match by itself, such as "cache/id".
        // Below the cache, files may appear directly in Downloads or inside a staging folder whose
        // name ends in 24 hex digits.
        EXPECT_THAT(
            names_below(engine.home()),
            Each(MatchesRegex("cache(/id(/Updater(/Downloads(/[^/]+)?|/Staging(/[^/]+-[0-9a-f]{24}(/.+)?)?)?)?)?")));
        // A second `Proceed` must find no selected update. If the refused one were still selected,
        // this command could install it.
        if (outcome != "ready") {
            EXPECT_THAT(engine.outcome_of(Proceed), HasSubstr("wrong state")) << "a refused update can be installed";
        }
        return outcome;
    }

    // Publishes the archive with a signature that fits its bytes, so that a refusal must come from
    // its contents.
    std::string take_signed(ByteView archive)
    {
        engine.publish(release, archive);
        return take();
    }

    /// Packs a file under a name that `zip` wouldn't store, by replacing another name of the same length in the
    /// archive.
    Bytes pack_with_entry(std::string_view name) const
    {
        // A name of equal length keeps the sizes and offsets inside the ZIP archive right. The
        // name is stored both before the file's data and in the directory at the end, and both
        // places are replaced.
        std::string const stand_in(name.size(), '#');
        write_file(release / stand_in, "payload");
        auto const archive = release.pack();
        // Removed again, so that the next archive made from this release doesn't contain it.
        fs::remove(release / stand_in);
        return to_bytes(strings::replace_all(as_text(archive), stand_in, name));
    }

    Path staging() const { return engine.config().cache_directory / "Staging"; }
    // Needs a staged update, since it takes the first folder that it finds and an empty staging
    // folder has none.
    Path staged(Path const& name) const { return fs::directory_iterator(staging())->path() / name; }

    TestRelease release;
    TestEngine engine{release.public_key()};
};

TEST_F(HostileUpdate, ArchivesWithAWrongSignatureOrDigestAreNotUnpacked)
{
    auto archive = release.pack();
    auto artifact = release.describe(archive);

    // The archive is intact, but it is signed with the key of another release and the client knows
    // only the fixture's key.
    engine.publish(TestRelease(), archive);
    EXPECT_EQ(take(), not_signed) << "another key";

    // A cached copy of the intact archive would fit the next feed, so it has to go or the altered
    // one might not be fetched.
    fs::remove_all(engine.config().cache_directory / "Downloads");
    // The size stays the same, so the length check passes and the digest has to find the change.
    archive[archive.size() / 2] ^= 1;
    engine.serve(TestEngine::archive, as_text(archive));
    engine.announce(artifact);
    // The signature is wrong here as well, but the digest is reported. The message gives both
    // digests, the announced one first.
    EXPECT_EQ(take(), fmt::format("{}SHA-256 mismatch: expected {}, received {}", invalid, *artifact.sha256,
                                  *release.describe(archive).sha256));

    // Without a digest in the feed, the signature alone must reveal the change.
    artifact.sha256.reset();
    engine.announce(artifact);
    EXPECT_EQ(take(), not_signed) << "no digest";
    EXPECT_THAT(names_below(staging()), IsEmpty());
}

TEST_F(HostileUpdate, FailedAndWronglySizedResponsesAreRefused)
{
    struct Case {
        std::string reply;
        Then then;
        std::string problem;
    };
    // The announced length is 5. The first reply stalls after its head, so it must be refused
    // because of the header alone. An endless body must be cut off once it exceeds 5 bytes. The
    // reply with status 404 has a body of the right length and still fails. The last reply has the
    // right bytes and a fitting signature, so it gets as far as being opened as a ZIP archive.
    Case const cases[] = {
        {"HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\n", Then::Stall,
         invalid + "server reported 6 bytes; appcast requires 5"},
        {ok_head + "1234", Then::Close, invalid + "downloaded 4 bytes; expected 5"},
        {ok_head + "123456", Then::Close, invalid + "download exceeded expected length 5"},
        {ok_head, Then::SendForEver, invalid + "download exceeded expected length 5"},
        {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\n123", Then::Close,
         "network request failed: read update artifact: "},
        {"HTTP/1.1 404 Gone\r\n\r\n12345", Then::Close, "network request failed: the server answered with status 404"},
        {"HTTP/1.1 200 OK\r\n", Then::Close, "network request failed: "},
        {ok_head + "12345", Then::Close, invalid + "open ZIP: Not a zip archive"},
    };
    // Signs the five bytes "12345" themselves, so that neither the length nor the signature stands
    // in the way of the last case.
    engine.announce(release.describe(as_bytes("12345")));
    for (auto const& c : cases) {
        engine.reply(TestEngine::archive, c.reply, c.then);
        EXPECT_THAT(take(), StartsWith(c.problem)) << c.reply;
    }
}

TEST_F(HostileUpdate, ArchivesAreDownloadedOnlyOverHttp)
{
    write_file(release / "local.zip", as_text(release.pack()));
    AppcastItem item{.display_version = "1", .version = "38"};
    // Length and signature fit the local file, which leaves the scheme of the address as the one
    // reason to refuse it.
    item.artifact = release.describe(must(files::read(release / "local.zip")));
    item.artifact.url = must(Url::parse("file://" + (release / "local.zip").string()));
    engine.serve(TestEngine::feed, feed_offering(item));
    EXPECT_EQ(take(), "network request failed: only http and https addresses can be fetched");
}

TEST_F(HostileUpdate, EntryPathsOutsideTheStagingFolderAreRefused)
{
    // Backslashes and drive letters are refused on Linux too. The `s` suffix matters for the last
    // name, since it keeps the characters after the NUL.
    for (auto const& name : {"../x.exe"s, "app/../../x.exe"s, "..\\..\\..\\x.exe"s, "./../x.exe"s, "\\x.exe"s,
                             "C:x.exe"s, (engine.home() / "x.exe").string(), "x.exe\0.txt"s}) {
        // The message shows a NUL as a space, so the expected text is changed in the same way.
        EXPECT_EQ(take_signed(pack_with_entry(name)),
                  invalid + "archive contains unsafe path " + strings::replace_all(name, "\0"sv, " "));
        EXPECT_THAT(names_below(staging()), IsEmpty());
    }

    // Odd names that stay inside are accepted: "a/.." cancels out, the backslash separates
    // folders, and "." and the empty part are dropped, which leaves "b/read me".
    ASSERT_EQ(take_signed(pack_with_entry("a/../b\\.//read me")), "ready");
    EXPECT_EQ(must(files::read_text(staged("b/read me"))), "payload");
}

TEST_F(HostileUpdate, SymbolicLinksAreRefused)
{
    // The link leads out of the staging folder to the engine's home, so a file unpacked through it
    // would land there.
    fs::create_directory_symlink(engine.home(), release / "app/way-out");
    EXPECT_EQ(take_signed(release.pack()), invalid + "Linux update archive contains a symbolic link");
    EXPECT_THAT(names_below(staging()), IsEmpty());
}

TEST_F(HostileUpdate, EntriesWithAWrongChecksumAreRefused)
{
    write_file(release / "app/data", "payload");
    // So short a file is stored uncompressed, so its text can be replaced in the archive. The
    // checksum still belongs to "payload", while the signature is made after the change and fits.
    EXPECT_THAT(take_signed(as_bytes(strings::replace_all(as_text(release.pack()), "payload", "PAYLOAD"))),
                MatchesRegex("I/O error at .*/app/data: CRC error"));
}

TEST_F(HostileUpdate, OnlyTheExecutableBitOfAModeIsKept)
{
    using enum fs::perms;
    write_file(release / "app/data", "payload");
    // The data file can't be written by its owner in the archive, yet the staged file can, so the
    // archive's mode isn't simply copied.
    permissions(release / "app/data", owner_read | others_write | set_gid);
    permissions(release / "app/ombrivantel-app", all | set_uid | sticky_bit);
    ASSERT_EQ(take_signed(release.pack("-9")), "ready");

    // Leaves out the bits for reading and those for the group, and compares just the ones that
    // tell whether a mode was taken over.
    auto const telling = owner_write | owner_exec | others_write | set_uid | set_gid | sticky_bit;
    EXPECT_EQ(status(staged("app/data")).permissions() & telling, owner_write);
    EXPECT_EQ(status(staged("app/ombrivantel-app")).permissions() & telling, owner_write | owner_exec);
}

TEST_F(HostileUpdate, MissingAndWronglySignedProgramsAreRefused)
{
    // The code is an error number in hex. `ENOENT`, which is 2 on Linux, appears as 0x00000002 and
    // means that the program has no signature file. `EKEYREJECTED` means that there is one but it
    // doesn't fit.
    auto const unsigned_program = [](std::string_view name, int code) {
        return MatchesRegex(
            fmt::format(R"({}/.*/app/{} does not have a valid Ed25519 signature \(0x{:08x}\))", invalid, name, code));
    };
    // Each step adds a fault that is reported instead of the earlier ones.
    write_script(release / "app/tools/helper", "true");
    EXPECT_THAT(take_signed(release.pack()), unsigned_program("tools/helper", ENOENT));
    // The program changes while its old signature stays, so the signature is found but rejected.
    write_script(release / "app/ombrivantel-updater-agent", "another");
    EXPECT_THAT(take_signed(release.pack()), unsigned_program("ombrivantel-updater-agent", EKEYREJECTED));
    write_file(release / "app/Ombrivantel.sig", "");
    EXPECT_THAT(take_signed(release.pack()), unsigned_program("Ombrivantel", EKEYREJECTED));
    // Since each new fault hides the earlier ones, the steps also fix the order of the checks:
    // application, launcher, agent and then the other programs.
    fs::remove(release / "app/ombrivantel-app.sig");
    EXPECT_THAT(take_signed(release.pack()), unsigned_program("ombrivantel-app", ENOENT));

    // A launcher that can't be executed counts as missing, and this is noticed before any
    // signature is checked.
    permissions(release / "app/Ombrivantel", fs::perms::owner_read);
    EXPECT_EQ(take_signed(release.pack()), incomplete);
    fs::remove(release / "app/Ombrivantel");
    EXPECT_EQ(take_signed(release.pack()), incomplete);
    fs::remove(release / "app/ombrivantel-app");
    // A missing application has its own message and is reported even though the launcher is
    // missing too.
    EXPECT_THAT(take_signed(release.pack()), StartsWith("failed to find the application inside " + staging().string()));
}

TEST_F(HostileUpdate, VersionsCannotNamePathsOutsideTheCache)
{
    auto const archive = release.pack();
    engine.publish(release, archive);

    // The check still offers this version. The refusal comes with `Proceed`, when a name in the
    // cache is needed.
    engine.announce(release.describe(archive), "38", "..");
    EXPECT_EQ(take(), R"(the update feed is invalid: version ".." cannot name a folder)");

    engine.announce(release.describe(archive), "../../../38/..\\x", "1.0 béta/2");
    EXPECT_EQ(take(), "ready");
    // The file name joins the display version and the build with a hyphen. Separators, blanks and
    // other unusual characters each become one underscore, even "é" with its two bytes, while dots
    // stay. Without separators, the dots can't lead out of the folder.
    EXPECT_THAT(names_below(engine.config().cache_directory / "Downloads"),
                ElementsAre("1.0_b_ta_2-.._.._.._38_.._x.zip"));
}

} // namespace
} // namespace updater
