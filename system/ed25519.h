#pragma once

#include "system/bytes.h"
#include "system/result.h"

/// Ed25519 signatures (RFC 8032) with strict verification, so that nobody can turn a valid signature into another one.
namespace crypto::ed25519 {

inline constexpr std::size_t key_size = 32;
inline constexpr std::size_t signature_size = 64;

enum class Verdict { Valid, UnreducedScalar, Mismatch };

/// Whether the bytes encode a point on the curve, as a public key must.
bool is_point(ByteView);

/// Returns `Mismatch` also for a wrong length, and for a key or signature whose curve point has a small order.
Verdict verify(ByteView public_key, ByteView message, ByteView signature);

/// For publishers. Clients only verify.
struct PrivateKey {
    std::string pem;

    static PrivateKey generate();
    Result<Bytes> public_key() const;
};

} // namespace crypto::ed25519
