#pragma once

#include "system/bytes.h"
#include "system/result.h"

/// The signatures of RFC 8032, under rules strict enough that a message has no second signature that anybody can
/// derive.
namespace crypto::ed25519 {

inline constexpr std::size_t key_size = 32;
inline constexpr std::size_t signature_size = 64;

enum class Verdict { Valid, UnreducedScalar, Mismatch };

/// Whether the bytes spell a point of the curve, as a public key must.
bool is_point(ByteView);

/// A key or a commitment of small order is a mismatch, and so is anything of the wrong length.
Verdict verify(ByteView public_key, ByteView message, ByteView signature);

/// The publisher's side.
struct PrivateKey {
    std::string pem;

    static PrivateKey generate();
    Result<Bytes> public_key() const;
};

} // namespace crypto::ed25519
