/*
 * Checks a downloaded archive against its feed item and returns the checked content. The file's
 * type and length, the key and the signature's form come first, so that a mistake there is
 * reported before the content is opened. The digest and the signature are then computed over the
 * same mapping that the caller receives.
 */
#include "updater/verification.h"

#include "system/crypto.h"
#include "system/ed25519.h"
#include "system/strings.h"

#include <fmt/core.h>

namespace updater {
namespace {

using enum UpdateError::Kind;
namespace ed25519 = crypto::ed25519;

/// Describes the error in an invalid base64 text.
std::string base64_problem(std::string_view text)
{
    // Expects a text that base64_decode has refused. The tests run from stray symbols to padding,
    // so that only a bad last symbol remains for the end.
    constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    // For "====" the search returns npos, and adding 1 wraps to 0, so no symbols remain.
    auto const symbols = text.substr(0, text.find_last_not_of('=') + 1);
    if (auto const stray = symbols.find_first_not_of(alphabet); stray != symbols.npos)
        return fmt::format("Invalid symbol {}, offset {}.", as_bytes(symbols)[stray], stray);
    // A single left-over symbol carries 6 bits, too few for a byte.
    if (symbols.size() % 4 == 1)
        return fmt::format("Invalid input length: {}", symbols.size());
    // Three symbols need a text of 4 characters, so "AAA" lacks one "=".
    if (text.size() != (symbols.size() + 3) / 4 * 4)
        return "Invalid padding";
    // In "AAB=" three symbols carry 18 bits for 2 bytes. The 2 spare bits must be 0, but "B" sets
    // one.
    return fmt::format("Invalid last symbol {}, offset {}.", as_bytes(symbols).back(), symbols.size() - 1);
}

UpdateResult<Bytes> decode(std::string_view what, std::string_view text)
{
    if (auto const bytes = crypto::base64_decode(text))
        return to_bytes(*bytes);
    return refuse(InvalidSignature, fmt::format("decode {}: {}", what, base64_problem(text)));
}

UpdateResult<> check_length(Path const& archive, std::uint64_t length)
{
    std::error_code error;
    // Doesn't follow a symbolic link, so a link is refused even if its target would fit.
    auto const status = symlink_status(archive, error);
    TRY(at(archive, error));
    if (!is_regular_file(status) || file_size(archive, error) != length)
        return refuse(InvalidArtifact, fmt::format("archive is not a regular {} byte file", length));
    return {};
}

UpdateResult<> check_digest(ByteView content, std::string_view expected)
{
    auto const received = to_hex(crypto::sha256({content}));
    if (!strings::equal_ignoring_ascii_case(expected, received))
        return refuse(InvalidArtifact, fmt::format("SHA-256 mismatch: expected {}, received {}", expected, received));
    return {};
}

UpdateResult<> check_signature(ByteView key, ByteView content, ByteView signature)
{
    auto const verdict = ed25519::verify(key, content, signature);
    if (verdict == ed25519::Verdict::Valid)
        return {};
    return refuse(InvalidSignature, verdict == ed25519::Verdict::UnreducedScalar
                                        ? "signature error: Cannot use scalar with high-bit set"
                                        : "signature error: Verification equation was not satisfied");
}

} // namespace

UpdateResult<Bytes> decode_public_key(std::string_view text)
{
    auto key = TRY(decode("public key", text));
    if (key.size() != ed25519::key_size)
        return refuse(InvalidSignature, "public key must contain 32 bytes");
    return key;
}

UpdateResult<MappedFile> verify_update_signature(Path const& archive, AppcastArtifact const& artifact,
                                                 std::string_view public_key)
{
    TRY(check_length(archive, artifact.content_length));
    auto const key = TRY(decode_public_key(public_key));
    auto const signature = TRY(decode("signature", artifact.ed25519_signature));
    if (signature.size() != ed25519::signature_size)
        return refuse(InvalidSignature, "signature error");
    // Tested apart from the signature, so that an unusable key gets its own message.
    if (!ed25519::is_point(key))
        return refuse(InvalidSignature, "signature error: Cannot decompress Edwards point");

    auto content = TRY(at(archive, MappedFile::open_copy(archive)));
    // Without an announced digest, the signature alone vouches for the content.
    if (artifact.sha256)
        TRY(check_digest(content.bytes(), *artifact.sha256));
    TRY(check_signature(key, content.bytes(), signature));
    return content;
}

} // namespace updater
