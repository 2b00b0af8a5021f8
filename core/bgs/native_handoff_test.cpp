/*
 * Tests both directions of the native hand-off: the bytes of the request built from a
 * `LogonSession`, and the parsing of the response. The response tests start from `sound_response`,
 * change one thing, encode it and compare the error's whole text. That text also shows which check
 * came first and that strings and blobs stay out of it.
 */
#include "core/bgs/native_handoff.h"

#include "core/bgs/handoff_request.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace bgs {
namespace {

// A response that is accepted, with the address, key and region at their upper limits. "Address"
// differs from a known name only by case and has no value, so parsing fails unless unknown names
// are skipped unread.
ClientResponse sound_response()
{
    return {{
        {"Address", {}},
        {"address", {.string_value = std::string(255, 'a')}},
        {"session_key", {.blob_value = SecretBuffer(64, 7)}},
        {"account_region", {.uint_value = 255}},
        {"game_account_name", {.string_value = "7#1"}},
        {"account_mail", {.string_value = "mira@example.test"}},
        {"logon_response", {.blob_value = SecretBuffer{9}}},
    }};
}

// Returns "accepted" on success, so a response that should have failed shows up as a text
// mismatch.
std::string refusal_of(ClientResponse const& response)
{
    auto const handoff = NativeHandoff::from_client_response(proto::encode(response));
    return handoff ? "accepted" : handoff.error().detail();
}

TEST(NativeHandoff, RequestHasTheFirstGameAccountAndTheSessionKey)
{
    // There is no game account yet, so the first attempt to build the request must fail.
    LogonSession logon{.session_key = *SecretBytes::copy_of(hex("abcd"))};
    EXPECT_EQ(build_native_client_request(logon).error().detail(),
              "LogonResult named no game account for this product");

    // Only the first account may appear in the request, whose last bytes hold 1 and 2 as
    // little-endian 64-bit numbers.
    logon.game_account_id = {{1, 2}, {3, 4}};
    auto const text = [](std::string_view words) { return to_hex(as_bytes(words)); };
    // The expected bytes are written out by hand. For the first attribute, 0a1c announces 28
    // bytes: 2 + 17 for the name and 2 + 7 for the value, which is itself 2 + 5 bytes for "0.0.1".
    EXPECT_EQ(to_bytes(proto::encode(must(build_native_client_request(logon)))),
              hex("0a1c 0a11" + text("LogonTokenRequest") + "1207 2a05" + text("0.0.1") + //
                  "0a13 0a0b" + text("environment") + "1204 2a02" + text("US") +          //
                  "0a13 0a0b" + text("session_key") + "1204 3202 abcd" +                  //
                  "0a10 0a06" + text("locale") + "1206 2a04" + text("enUS") +             //
                  "2212 090100000000000000 110200000000000000"));
}

TEST(NativeHandoff, RequiresEachAttributeExactlyOnce)
{
    auto response = sound_response();
    auto const handoff = must(NativeHandoff::from_client_response(proto::encode(response)));
    // An address of the greatest length is still accepted.
    EXPECT_EQ(handoff.address.size(), 255u);
    EXPECT_EQ(to_bytes(handoff.session_key.view()), Bytes(64, 7));
    EXPECT_EQ(handoff.game_account_name, "7#1");
    EXPECT_EQ(handoff.account_mail, "mira@example.test");
    EXPECT_EQ(to_bytes(handoff.logon_response.view()), Bytes{9});
    EXPECT_EQ(handoff.account_region, 255);

    // Index 2 is `session_key`, since the ignored "Address" takes index 0. The copy is equal to
    // the original, so even a harmless repetition is refused.
    response.attribute.push_back(response.attribute[2]);
    EXPECT_EQ(refusal_of(response), "GameUtilities returned duplicate session_key");
    // With nothing present, the error names the attribute that is taken first.
    EXPECT_EQ(refusal_of({}), "GameUtilities response has no address attribute");
}

TEST(NativeHandoff, RejectsInvalidValuesWithoutShowingThem)
{
    std::string const not_one = "GameUtilities Variant must contain exactly one typed value";
    std::string const attribute = "GameUtilities attribute ";
    struct Case {
        char const* name;
        Variant value;
        std::string text;
    };
    // The first cases have no value, two values or one of the wrong type. The later ones lie just
    // outside a limit: 256 for the region, 256 and 321 bytes of text, 63 bytes of key. A wrongly
    // typed string appears as suppressed and a blob only as its length, while numbers are shown.
    Case const cases[] = {
        {"address", {}, not_one},
        {"address", {.bool_value = true, .string_value = "a"}, not_one},
        {"address", {.blob_value = SecretBuffer(12)}, attribute + "address is Blob { length: 12 }, expected string"},
        {"session_key", {.float_value = 1}, attribute + "session_key is Float(1.0), expected blob"},
        {"account_region", {.string_value = "1"}, attribute + "account_region is String(<suppressed>), expected uint"},
        {"account_region", {.int_value = -5}, attribute + "account_region is Signed(-5), expected uint"},
        {"account_region", {.uint_value = 256}, "SC2 account region is outside byte range"},
        {"address", {.string_value = std::string(256, 'a')}, "SC2 native endpoint has an invalid length"},
        {"session_key", {.blob_value = SecretBuffer(63)}, "SC2 native session key is not 64 bytes"},
        {"game_account_name", {.string_value = ""}, "SC2 game-account name has an invalid length"},
        {"account_mail", {.string_value = std::string(321, 'a')}, "SC2 account mail has an invalid length"},
        {"logon_response", {.blob_value = SecretBuffer()}, "secret byte string cannot be empty"},
    };
    for (auto const& c : cases) {
        auto response = sound_response();
        // Replaces one value and leaves the others sound, so the error can only come from it. The
        // name must exist in `sound_response`, because the result of `find` is dereferenced
        // unchecked.
        std::ranges::find(response.attribute, c.name, &Attribute::name)->value = c.value;
        EXPECT_EQ(refusal_of(response), c.text);
    }
}

} // namespace
} // namespace bgs
