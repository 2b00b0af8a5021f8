/*
 * Runs signature verification against three groups of input: published vectors together with
 * slightly changed copies, signatures whose scalar isn't below the group order, and one
 * constructed signature under keys of small order. Inputs are written as hexadecimal text and
 * decoded where they are used. The tests share constants but no mutable state, so they can run in
 * any order.
 */
#include "system/ed25519.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace crypto::ed25519 {
namespace {

struct Vector {
    char const* key;
    char const* message;
    char const* signature;
};

/// RFC 8032, section 7.1.
constexpr Vector vectors[] = {
    {"d75a980182b10ab7d54bfed3c964073a0ee172f3daa62325af021a68f707511a", "",
     "e5564300c360ac729086e2cc806e828a84877f1eb8e5d974d873e06522490155"
     "5fb8821590a33bacc61e39701cf9b46bd25bf5f0595bbe24655141438e7a100b"},
    {"3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c", "72",
     "92a009a9f0d4cab8720e820b5f642540a2b27b5416503f8fb3762223ebdb69da"
     "085ac1e43e15996e458f3613d0f11d8c387b2eaeb4302aeeb00d291612bb0c00"},
    {"fc51cd8e6218a1a38da47ed00230f0580816ed13ba3303ac5deb911548908025", "af82",
     "6291d657deec24024827e69c3abe01a30ce548a284743a445e3680d7db5ac3ac"
     "18ff9b538d16f290ae67f760984dc6594a7c15e9716ed28dc027beceea1ec40a"},
};

// The least significant byte comes first, so an addition can carry from index 0 upwards.
Bytes const order = hex("edd3f55c1a631258d69cf7a2def9de1400000000000000000000000000000010");
Bytes const identity = hex("0100000000000000000000000000000000000000000000000000000000000000");

TEST(Ed25519, AcceptsTheRfcVectorsAndRefusesAnyModification)
{
    for (auto const& vector : vectors) {
        SCOPED_TRACE(vector.key);
        std::array parts{hex(vector.key), hex(vector.message), hex(vector.signature)};
        // Reads `parts` by reference on each call, so it sees whatever the loops below have just
        // changed.
        auto const verdict = [&] { return verify(parts[0], parts[1], parts[2]); };
        EXPECT_EQ(verdict(), Verdict::Valid);
        for (auto& part : parts) {
            for (auto& byte : part) {
                // Flips one bit and flips it back after the check, so that each verdict concerns a
                // single change. The assertion leaves open which refusal is returned.
                byte ^= 1;
                EXPECT_NE(verdict(), Verdict::Valid);
                byte ^= 1;
            }
            // A longer key or signature has a wrong length, and a longer message is a different
            // one. For the empty message of the first vector this is the sole change tested, since
            // the loop above finds no byte to flip.
            part.push_back(0);
            EXPECT_EQ(verdict(), Verdict::Mismatch);
            part.pop_back();
        }
    }
}

TEST(Ed25519, RefusesUnreducedScalars)
{
    auto signature = hex(vectors[0].signature);
    // Adds the order to the scalar in the signature's second half. The first bytes give 0x5f +
    // 0xed = 0x14c, so 0x4c is stored and 1 is carried. Adding the order doesn't change the
    // scalar's effect in the equation, so a range check must refuse the result.
    for (unsigned i = 0, carry = 0; i < order.size(); ++i, carry >>= 8)
        signature[32 + i] = static_cast<std::uint8_t>(carry += signature[32 + i] + order[i]);
    EXPECT_EQ(verify(hex(vectors[0].key), {}, signature), Verdict::UnreducedScalar);

    // The order itself is the smallest scalar out of range, which tests the boundary.
    std::ranges::copy(order, signature.begin() + 32);
    EXPECT_EQ(verify(hex(vectors[0].key), {}, signature), Verdict::UnreducedScalar);
}

TEST(Ed25519, RefusesKeysOfSmallOrder)
{
    // With the base point as commitment and the scalar 1, the verification equation holds for at least one message in
    // eight.
    auto forged = hex("5866666666666666666666666666666666666666666666666666666666666666");
    // Read as a little-endian number, these bytes are the scalar 1.
    append(forged, identity);
    for (auto const* const key : {"0100000000000000000000000000000000000000000000000000000000000000",
                                  "0100000000000000000000000000000000000000000000000000000000000080",
                                  "eeffffffffffffffffffffffffffffffffffffffffffffffffffffffffffff7f",
                                  "ecffffffffffffffffffffffffffffffffffffffffffffffffffffffffffff7f",
                                  "0000000000000000000000000000000000000000000000000000000000000000",
                                  "26e8958fc2b227b045c3f489f2ef98f0d5dfac05d3c63339b13802886d53fc05",
                                  "c7176a703d4dd84fba3c0b760d10670f2a2053fa2c39ccc64ec7fd7792ac03fa"}) {
        SCOPED_TRACE(key);
        // The keys do encode curve points, so the refusals below can't be explained by a failed
        // decoding.
        EXPECT_TRUE(is_point(hex(key)));
        // If one message in eight passed the equation, 64 messages would all fail by chance in
        // about 0.02 % of runs.
        for (std::uint8_t message = 0; message < 64; ++message)
            EXPECT_EQ(verify(hex(key), {&message, 1}, forged), Verdict::Mismatch);
    }
}

} // namespace
} // namespace crypto::ed25519
