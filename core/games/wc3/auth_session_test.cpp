/*
 * Pins the bytes of the authentication request, the verdicts on replies to it and the choice of
 * the game account. The request is compared as hex with a fixed expectation, once without and once
 * with a cookie. Replies are assembled from fixed cipher blocks, so the expected errors follow
 * from the key and the bytes alone.
 */
#include "core/games/wc3/auth_session.h"

#include "core/games/wc3/account.h"
#include "system/testing/results.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

#include <numeric>
#include <regex>

namespace wc3 {
namespace {

TEST(Wc3AuthSession, RequestHasItsFieldsInOrder)
{
    // The handle's own region is 9 and the connected one is 2. The request carries the 2, and the
    // 9 appears nowhere.
    SessionProof proof{as_bytes("T"), as_bytes("K"), as_bytes("C"), 1, 2, {3, 22323, 9}, as_bytes("H"), {}};
    // Spaces separate the fields. 1228 opens the session with its 40 bytes, and 320a the game
    // account inside it with 10. The title 22323 is the varint b3ae01.
    std::string const expected = "0a0154"
                                 "1228 0a014b 10808008 18d3aab9ab06 20b4ec8ceb04 320a 0801 1002 1803 20b3ae01"
                                 "38d48691a204 420143"
                                 "18b3ae01 220b322e302e342e3233373435 2a0148 3080820c 38b4ec8ceb04 4001";
    EXPECT_EQ(to_hex(auth_session_request(proof)), to_hex(hex(expected)));
    proof.offline_cookie = as_bytes("O");
    // A cookie adds just the tag 52 for field 10, a length of 1 and the letter O; the bytes before
    // it stay the same.
    EXPECT_EQ(to_hex(auth_session_request(proof)), to_hex(hex(expected + "52014f")));

    SeededRandom random;
    EXPECT_TRUE(std::regex_match(make_request_tag(random), std::regex("RT-[0-9A-F]{8}(-[0-9A-F]{4}){3}-[0-9A-F]{12}")));
}

// The blocks come from `openssl enc -aes-256-ecb -nopad`. The key is the SHA-512/256 hash of the bytes 0 to 63.
TEST(Wc3AuthSession, ReplyMustHoldStatisticsEncryptedWithTheSessionKey)
{
    // Decrypts to zeros alone, so it serves both as an empty message and as padding behind a real
    // one.
    std::string const zeros = "7d7d400bf72766c31e37d5af15980aab";
    // Three blocks, 48 bytes, which is the length 30 in the replies below. The last is padding and
    // is stripped as a whole.
    std::string const stats = "6af46c3df8d00e15dac93122e18122da8d2e7f66d0164ee1feac2d00d937d56d" + zeros;
    std::string const cut_varint = "2e85a65dac4323f78285fb290ba6e5fa";
    // A reply may hold other fields beside the statistics. Damage is told apart by place: a bad
    // length, bad plaintext, or a stray 08 after intact statistics. In the last case field 3 comes
    // first as a number, and the reply counts as a rejection although the bytes follow.
    std::pair<std::string, std::string> const cases[] = {
        {"0801 1a30" + stats, "(no error)"},
        {"1a10" + zeros, "classic protocol error: WC3: decrypted OnlineStats is empty"},
        {"1a10" + cut_varint, "classic protocol error: truncated varint"},
        {"1a00", "classic protocol error: WC3: encrypted OnlineStats is not an AES block sequence"},
        {"1a11 00" + zeros, "classic protocol error: WC3: encrypted OnlineStats is not an AES block sequence"},
        {"1a30" + stats + "08", "classic protocol error: truncated varint"},
        {"1801 1a30" + stats,
         "authentication error: WC3: Classic AuthSession rejected this Battle.net session (52-byte response; fields "
         "[3:wire(0), 3:bytes(48)]); retry to sign in with the same Battle.net account used by retail Warcraft III"},
    };
    Bytes key(64);
    std::iota(key.begin(), key.end(), 0);
    for (auto const& [reply, expected] : cases)
        EXPECT_EQ(error_text(check_auth_session_reply(hex(reply), key)), expected) << reply;

    // An empty body is well formed but has no statistics, so it is a rejection and not a protocol
    // error.
    EXPECT_TRUE(is_session_rejection(check_auth_session_reply({}, key).error()));
    // One changed bit gives an entirely different derived key, so the blocks that were accepted
    // above now decrypt to noise.
    key[0] ^= 1;
    EXPECT_FALSE(check_auth_session_reply(hex("1a30" + stats), key));
}

TEST(Wc3AuthSession, GameAccountIsTheOnlyOneOrTheOneInTheRegion)
{
    // Gives the chosen account's id or the error's text, so that one comparison covers both
    // outcomes. A handle lists its id, title and region.
    auto const chosen = [](std::vector<bgs::json::GameAccountRef> const& handles, std::optional<std::uint32_t> region) {
        auto const account = select_game_account(handles, region);
        return account ? std::to_string(account->id) : account.error().detail();
    };
    // Account 7 wins although its region is 1 and not 3, because it is the only one with the right
    // title.
    EXPECT_EQ(chosen({{5, 1, 3}, {7, 22323, 1}}, 3), "7");
    EXPECT_EQ(chosen({{7, 22323, 1}, {9, 22323, 2}}, 2), "9");
    EXPECT_EQ(chosen({{7, 22323, 1}, {9, 22323, 2}}, 3), "logon named multiple WC3 game accounts");
    // Without a connected region there is nothing to choose by, so two candidates are refused as
    // they are for a region that neither has.
    EXPECT_EQ(chosen({{7, 22323, 1}, {9, 22323, 2}}, {}), "logon named multiple WC3 game accounts");
    EXPECT_EQ(chosen({{7, 1, 1}}, 1), "logon named no WC3 game account");
}

} // namespace
} // namespace wc3
