/*
 * Wraps OpenSSL for hashing, AES and base64. The ciphers share one path: start binds key,
 * direction and nonce to a context, feed passes data through it, and finish completes it, which
 * for GCM also makes or checks the tag. A sealed message is laid out as nonce, ciphertext and tag,
 * and seal and unseal must agree on this. Input that fails to unseal or decode gives an empty
 * optional.
 */
#include "system/crypto.h"

#include "system/openssl.h"
#include "system/random.h"

#include <openssl/hmac.h>

#include <algorithm>
#include <cassert>

namespace crypto {
namespace {

using namespace openssl;
using Cipher = Owned<EVP_CIPHER_CTX, EVP_CIPHER_CTX_free>;

// OpenSSL's default nonce length for GCM, so start sets none; another size would need an extra
// control call.
constexpr std::size_t nonce_size = 12;
constexpr std::size_t tag_size = 16;

template <std::size_t Size>
Digest<Size> digest_of(Hash hash, std::initializer_list<ByteView> pieces)
{
    Digest<Size> out;
    digest(hash, pieces, out);
    return out;
}

// The values are those OpenSSL expects: 0 decrypts and 1 encrypts.
enum Direction { Decrypt, Encrypt };

Cipher start(EVP_CIPHER const* kind, Direction direction, ByteView key, std::uint8_t const* nonce = nullptr)
{
    Cipher cipher(EVP_CIPHER_CTX_new());
    expect(cipher && EVP_CipherInit_ex(cipher.get(), kind, nullptr, key.data(), nonce, direction));
    return cipher;
}

/// If `output` is null, the input is authenticated but not encrypted.
void feed(Cipher const& cipher, ByteView input, std::uint8_t* output)
{
    int size = 0;
    // An empty view may hold a null pointer, and there is nothing to process.
    if (!input.empty())
        expect(EVP_CipherUpdate(cipher.get(), output, &size, input.data(), static_cast<int>(input.size())));
}

// False when a GCM tag doesn't match on decryption. GCM has no bytes left to write here, so the
// output block is a throwaway.
bool finish(Cipher const& cipher)
{
    int size = 0;
    return EVP_CipherFinal_ex(cipher.get(), AesBlock{}.data(), &size) > 0;
}

} // namespace

void digest(Hash hash, Pieces pieces, std::span<std::uint8_t> out)
{
    assert(std::ssize(out) == EVP_MD_get_size(algorithm(hash)));
    Owned<EVP_MD_CTX, EVP_MD_CTX_free> const context(EVP_MD_CTX_new());
    expect(context && EVP_DigestInit_ex(context.get(), algorithm(hash), nullptr));
    for (auto const piece : pieces)
        expect(EVP_DigestUpdate(context.get(), piece.data(), piece.size()));
    expect(EVP_DigestFinal_ex(context.get(), out.data(), nullptr));
}

void hmac(Hash hash, ByteView key, Pieces pieces, std::span<std::uint8_t> out)
{
    assert(std::ssize(out) == EVP_MD_get_size(algorithm(hash)));
    // HMAC takes the message in one piece, so the pieces are joined first, in a buffer that is
    // wiped when freed.
    SecretBuffer message;
    for (auto const piece : pieces)
        append(message, piece);
    // The view of an empty key may be null, so a valid pointer goes with the length 0.
    auto const* const key_bytes = key.empty() ? "" : as_text(key).data();
    expect(HMAC(algorithm(hash), key_bytes, static_cast<int>(key.size()), message.data(), message.size(), out.data(),
                nullptr));
}

Digest<20> sha1(std::initializer_list<ByteView> pieces)
{
    return digest_of<20>(Hash::Sha1, pieces);
}

Digest<32> sha256(std::initializer_list<ByteView> pieces)
{
    return digest_of<32>(Hash::Sha256, pieces);
}

Digest<64> sha512(std::initializer_list<ByteView> pieces)
{
    return digest_of<64>(Hash::Sha512, pieces);
}

Digest<32> sha512_256(std::initializer_list<ByteView> pieces)
{
    return digest_of<32>(Hash::Sha512_256, pieces);
}

Digest<32> hmac_sha256(ByteView key, std::initializer_list<ByteView> pieces)
{
    Digest<32> out;
    hmac(Hash::Sha256, key, pieces, out);
    return out;
}

bool equal_in_constant_time(ByteView a, ByteView b)
{
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

AesBlock aes256_encrypt_block(std::span<std::uint8_t const, 32> key, AesBlock const& block)
{
    AesBlock out;
    // ECB puts out a full block at once; only finish would add padding, so it isn't called.
    feed(start(EVP_aes_256_ecb(), Encrypt, key), block, out.data());
    return out;
}

SecretBuffer aes256_decrypt_blocks(std::span<std::uint8_t const, 32> key, ByteView blocks)
{
    assert(blocks.size() % sizeof(AesBlock) == 0);
    SecretBuffer plain(blocks.size());
    auto const cipher = start(EVP_aes_256_ecb(), Decrypt, key);
    // With padding on, OpenSSL would hold back the last block until finish, which isn't called.
    expect(EVP_CIPHER_CTX_set_padding(cipher.get(), 0));
    feed(cipher, blocks, plain.data());
    return plain;
}

Bytes seal(std::span<std::uint8_t const, 32> key, ByteView label, ByteView plain)
{
    Bytes sealed(nonce_size + plain.size() + tag_size);
    secure_random().fill(std::span(sealed).first(nonce_size));

    auto const cipher = start(EVP_aes_256_gcm(), Encrypt, key, sealed.data());
    // GCM needs the label before the text.
    feed(cipher, label, nullptr);
    feed(cipher, plain, sealed.data() + nonce_size);
    expect(finish(cipher));
    expect(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_AEAD_GET_TAG, tag_size, std::span(sealed).last(tag_size).data()));
    return sealed;
}

std::optional<SecretBuffer> unseal(std::span<std::uint8_t const, 32> key, ByteView label, ByteView sealed)
{
    // A sealed empty text takes 28 bytes; with fewer, the subtraction below would wrap around.
    if (sealed.size() < nonce_size + tag_size)
        return std::nullopt;
    SecretBuffer plain(sealed.size() - nonce_size - tag_size);
    auto tag = to_bytes(sealed.last(tag_size));

    auto const cipher = start(EVP_aes_256_gcm(), Decrypt, key, sealed.data());
    feed(cipher, label, nullptr);
    feed(cipher, sealed.subspan(nonce_size, plain.size()), plain.data());
    // The tag must be in place before finish compares it. Until then, plain holds unverified text,
    // which is why it is returned only afterwards.
    expect(EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_AEAD_SET_TAG, tag_size, tag.data()));
    if (!finish(cipher))
        return std::nullopt;
    return plain;
}

std::string base64_encode(ByteView bytes)
{
    return std::string(as_text(base64_encode_secret(bytes)));
}

SecretBuffer base64_encode_secret(ByteView bytes)
{
    SecretBuffer text((bytes.size() + 2) / 3 * 4 + 1);
    // EVP_EncodeBlock also writes a terminating zero that its result doesn't count: 4 bytes need
    // room for 9 characters, and 8 remain.
    text.resize(EVP_EncodeBlock(text.data(), bytes.data(), static_cast<int>(bytes.size())));
    return text;
}

std::optional<SecretBuffer> base64_decode(std::string_view text)
{
    if (text.empty())
        return SecretBuffer();
    if (text.size() % 4 != 0)
        return std::nullopt;
    SecretBuffer bytes(text.size() / 4 * 3);
    if (EVP_DecodeBlock(bytes.data(), as_bytes(text).data(), static_cast<int>(text.size())) < 0)
        return std::nullopt;
    // The decoder counts padding as zero bytes: "Zg==" gives 3, and both tests hold, which leaves
    // 1.
    bytes.resize(bytes.size() - text.ends_with('=') - text.ends_with("=="));

    // OpenSSL accepts malformed base64, so compare the text with the canonical encoding.
    if (as_text(base64_encode_secret(bytes)) != text)
        return std::nullopt;
    return bytes;
}

} // namespace crypto
