/*
 * Tests the verifier with a real key and signature. The fixture starts from a file and an artifact
 * that match, and the tests then change the file, the artifact or the key and compare the error
 * text.
 */
#include "updater/verification.h"

#include "system/crypto.h"
#include "system/strings.h"
#include "system/testing/results.h"
#include "updater/testing/test_release.h"

#include <gmock/gmock.h>

namespace updater {
namespace {

class Verification : public testing::Test {
protected:
    Verification() { write_file(archive, "12345"); }

    std::string verdict() const { return error_text(verify_update_signature(archive, artifact, release.public_key())); }

    TemporaryFolder folder;
    // The order of these members matters: the path needs the folder, and the artifact needs the
    // release that signs it.
    Path archive = folder / "archive";
    TestRelease release;
    AppcastArtifact artifact = release.describe(as_bytes("12345"));
};

TEST_F(Verification, DigestIsOptionalAndCaseInsensitive)
{
    EXPECT_EQ(verdict(), "(no error)");
    artifact.sha256 = strings::ascii_upper(*artifact.sha256);
    EXPECT_EQ(verdict(), "(no error)");
    // An empty digest counts as present and must fail, unlike the missing one below. The list
    // holds copies, so the assignment in the loop doesn't affect the second value.
    for (auto const& digest : {*artifact.sha256 + " ", std::string()}) {
        artifact.sha256 = digest;
        EXPECT_THAT(verdict(), testing::HasSubstr("SHA-256 mismatch: expected " + digest + ", received 5994471a"));
    }
    artifact.sha256.reset();
    EXPECT_EQ(verdict(), "(no error)");
}

TEST_F(Verification, AcceptsOnlyRegularFilesOfTheAnnouncedLength)
{
    std::string const refusal = "the update artifact is invalid: archive is not a regular 5 byte file";
    std::filesystem::rename(archive, folder / "elsewhere");
    EXPECT_EQ(verdict(), "I/O error at " + archive.string() + ": No such file or directory (os error 2)");
    // The link leads to the very bytes that were signed, so only its being a link can cause the
    // refusal.
    create_symlink(folder / "elsewhere", archive);
    EXPECT_EQ(verdict(), refusal);
    write_file(archive, "123456");
    EXPECT_EQ(verdict(), refusal);
}

TEST_F(Verification, ReportsInvalidKeysAndSignatures)
{
    auto const filled = [](std::size_t size, std::uint8_t byte) { return crypto::base64_encode(Bytes(size, byte)); };
    auto const& key = release.public_key();
    // A copy, because the loop below overwrites the artifact's signature.
    auto const signature = artifact.ed25519_signature;
    // "Ag" starts with the bits 00000010, so the first byte is 2 and the others are 0. Ed25519
    // reads y with the lowest byte first.
    std::string const no_point = "Ag" + std::string(41, 'A') + "="; // No point of the curve has y = 2.
    struct Case {
        std::string key, signature, problem;
    };
    // The "?" is never decoded, because the key is judged first. A signature of 64 bytes has 86
    // symbols and "==", and the added line break keeps the "=" at offset 86 from counting as
    // padding. With 0x11 throughout, the scalar's top byte exceeds the 0x10 of the group order, so
    // the scalar is unreduced.
    Case const cases[] = {
        {"AA A", signature, "decode public key: Invalid symbol 32, offset 2."},
        {"AA=A", signature, "decode public key: Invalid symbol 61, offset 2."},
        {"AAB=", signature, "decode public key: Invalid last symbol 66, offset 2."},
        {"AAA", signature, "decode public key: Invalid padding"},
        {"====", signature, "decode public key: Invalid padding"},
        {"AAAAA", signature, "decode public key: Invalid input length: 5"},
        {"", signature, "public key must contain 32 bytes"},
        {filled(33, 1), "?", "public key must contain 32 bytes"},
        {key, signature + "\n", "decode signature: Invalid symbol 61, offset 86."},
        {key, "", "signature error"},
        {key, filled(65, 1), "signature error"},
        {no_point, signature, "signature error: Cannot decompress Edwards point"},
        {key, filled(64, 0x11), "signature error: Cannot use scalar with high-bit set"},
        {filled(32, 0), filled(64, 0), "signature error: Verification equation was not satisfied"},
    };
    for (auto const& c : cases) {
        artifact.ed25519_signature = c.signature;
        EXPECT_EQ(error_text(verify_update_signature(archive, artifact, c.key)),
                  "the update signature is invalid: " + c.problem);
    }
}

} // namespace
} // namespace updater
