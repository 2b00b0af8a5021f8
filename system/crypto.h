#pragma once

#include "system/bytes.h"
#include "system/result.h"
#include "system/secret.h"

#include <array>
#include <initializer_list>

namespace crypto {

template <std::size_t Size>
using Digest = std::array<std::uint8_t, Size>;

/// Byte strings that are hashed as if concatenated: `sha256({salt, text})`.
using Pieces = std::span<ByteView const>;

enum class Hash { Sha1, Sha256, Sha512, Sha512_256 };

void digest(Hash, Pieces, std::span<std::uint8_t> out);
void hmac(Hash, ByteView key, Pieces, std::span<std::uint8_t> out);

Digest<20> sha1(std::initializer_list<ByteView>);
Digest<32> sha256(std::initializer_list<ByteView>);
Digest<64> sha512(std::initializer_list<ByteView>);
Digest<32> sha512_256(std::initializer_list<ByteView>);
Digest<32> hmac_sha256(ByteView key, std::initializer_list<ByteView>);

/// The duration doesn't reveal where the first difference is.
bool equal_in_constant_time(ByteView, ByteView);

using AesBlock = std::array<std::uint8_t, 16>;
AesBlock aes256_encrypt_block(std::span<std::uint8_t const, 32> key, AesBlock const&);
/// Decrypts each block by itself (ECB). The size must be a multiple of the block size.
SecretBuffer aes256_decrypt_blocks(std::span<std::uint8_t const, 32> key, ByteView blocks);

/// Encrypts with AES-256-GCM. Returns a new random nonce, the ciphertext and the tag. `label` is authenticated but not
/// included.
Bytes seal(std::span<std::uint8_t const, 32> key, ByteView label, ByteView plain);
/// Decrypts the result of `seal`. Returns nothing if the key or label differs, or if `sealed` was modified.
std::optional<SecretBuffer> unseal(std::span<std::uint8_t const, 32> key, ByteView label, ByteView sealed);

std::string base64_encode(ByteView);
/// `base64_encode` into a buffer that is wiped when freed.
SecretBuffer base64_encode_secret(ByteView);
/// Strict: the standard alphabet, exact padding, no white space, unused bits zero. The result may be a secret.
std::optional<SecretBuffer> base64_decode(std::string_view);

} // namespace crypto
