#pragma once

#include "system/bytes.h"
#include "system/result.h"
#include "system/secret.h"

#include <array>
#include <initializer_list>

namespace crypto {

template <std::size_t Size>
using Digest = std::array<std::uint8_t, Size>;

/// Byte strings that are digested as if they stood in a row: `sha256({salt, text})`.
using Pieces = std::span<ByteView const>;

enum class Hash { Sha1, Sha256, Sha512, Sha512_256 };

void digest(Hash, Pieces, std::span<std::uint8_t> out);
void hmac(Hash, ByteView key, Pieces, std::span<std::uint8_t> out);

Digest<20> sha1(std::initializer_list<ByteView>);
Digest<32> sha256(std::initializer_list<ByteView>);
Digest<64> sha512(std::initializer_list<ByteView>);
Digest<32> sha512_256(std::initializer_list<ByteView>);
Digest<32> hmac_sha256(ByteView key, std::initializer_list<ByteView>);

/// Takes as long wherever the first difference lies.
bool equal_in_constant_time(ByteView, ByteView);

using AesBlock = std::array<std::uint8_t, 16>;
AesBlock aes256_encrypt_block(std::span<std::uint8_t const, 32> key, AesBlock const&);
/// Each block on its own. There must be whole blocks.
SecretBuffer aes256_decrypt_blocks(std::span<std::uint8_t const, 32> key, ByteView blocks);

/// AES-256-GCM under a fresh nonce: the nonce, the encrypted bytes, the tag. `label` is vouched for but not included.
Bytes seal(std::span<std::uint8_t const, 32> key, ByteView label, ByteView plain);
/// Nothing if the key or the label is another, or a bit was changed.
std::optional<SecretBuffer> unseal(std::span<std::uint8_t const, 32> key, ByteView label, ByteView sealed);

std::string base64_encode(ByteView);
/// The same into memory that is wiped.
SecretBuffer base64_encode_secret(ByteView);
/// Strict: the standard alphabet, exact padding, no blanks, no stray bits. The result may be a secret.
std::optional<SecretBuffer> base64_decode(std::string_view);

} // namespace crypto
