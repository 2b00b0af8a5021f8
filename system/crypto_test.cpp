/*
 * Checks hashes, AES, base64, RSA signatures and the wiping of secrets. Hashes and AES are
 * compared with fixed values, most of them by their first 16 digits. The RSA test makes a fresh
 * key for each run, and the wiping test inspects memory through an allocator of its own.
 */
#include "system/crypto.h"

#include "system/signatures.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace crypto {
namespace {

TEST(Crypto, AgreesWithThePublishedVectors)
{
    auto const a = as_bytes("a");
    // Splitting "abc" shows that pieces are hashed as if joined.
    auto const bc = as_bytes("bc");
    EXPECT_EQ(to_hex(sha1({a, bc})), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(to_hex(sha256({a, bc})).substr(0, 16), "ba7816bf8f01cfea");
    EXPECT_EQ(to_hex(sha512({a, bc})).substr(0, 16), "ddaf35a193617aba");
    EXPECT_EQ(to_hex(sha512_256({a, bc})).substr(0, 16), "53048e2681941ef9");
    EXPECT_EQ(
        to_hex(hmac_sha256(as_bytes("Jefe"), {as_bytes("what do ya want "), as_bytes("for nothing?")})).substr(0, 16),
        "5bdcc146bf60754e");
    EXPECT_EQ(to_hex(aes256_encrypt_block(Digest<32>{}, {})), "dc95c078a2408989ad48a21492842087");
}

TEST(Crypto, Base64IsStrict)
{
    for (auto const& [plain, text] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo\xff\xfe", "Zm9v//4="}}) {
        EXPECT_EQ(base64_encode(as_bytes(plain)), text);
        EXPECT_EQ(as_text(base64_decode(text).value()), plain);
    }
    // "Zh==" would also decode to "f" but has an unused bit set; "__4=" uses the URL-safe
    // alphabet.
    for (auto const* const text : {"Zg", "Zh==", "Zg=A", "====", " Zg=", "Zg==Zg==", "Zm9v\n\n\n\n", "__4="})
        EXPECT_FALSE(base64_decode(text)) << text;
}

TEST(Signatures, RsaAcceptsOnlyTheSignedDigest)
{
    auto const key = RsaPrivateKey::generate(1024);
    auto const public_key = must(key.public_key());
    auto const digest = sha512({as_bytes("proof")});
    auto const signature = must(key.sign(Hash::Sha512, digest));

    EXPECT_TRUE(rsa_verify(public_key, Hash::Sha512, digest, signature));
    EXPECT_FALSE(rsa_verify(public_key, Hash::Sha512, sha512({as_bytes("other")}), signature));
    EXPECT_FALSE(rsa_verify(public_key, Hash::Sha512, digest, {}));
    EXPECT_FALSE(rsa_verify({}, Hash::Sha512, digest, signature));
}

/// Expects memory to be all zeros when it is freed.
template <class T>
struct Witness : std::allocator<T> {
    // Keeps the check in place when a container asks for the allocator of another type.
    template <class U>
    struct rebind {
        using other = Witness<U>;
    };

    static inline int releases = 0;

    void deallocate(T* memory, std::size_t count)
    {
        ++releases;
        // Runs before the memory is returned, while it may still be read, and covers the whole
        // block rather than just the elements in use.
        EXPECT_EQ(std::count(memory, memory + count, T{}), std::ptrdiff_t(count));
        std::allocator<T>::deallocate(memory, count);
    }
};

TEST(Secrets, AreZeroedWhenFreedAndNeverEmpty)
{
    {
        std::vector<char, ZeroingAllocator<char, Witness<char>>> buffer(8, 's');
        // Growing to 100 frees the first block. Shrinking to 1 frees nothing, so the second
        // release must find the whole larger block wiped, not just one character.
        buffer.resize(100, 's');
        buffer.resize(1);
    }
    EXPECT_EQ(Witness<char>::releases, 2);
    EXPECT_FALSE(SecretBytes::copy_of({}));
}

} // namespace
} // namespace crypto
