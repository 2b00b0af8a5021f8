#pragma once

#include "system/crypto.h"

namespace crypto {

/// Both numbers have their most significant byte first.
struct RsaPublicKey {
    Bytes modulus;
    Bytes exponent;
};

/// Whether `signature` is the PKCS#1 v1.5 signature of a message with this digest. No for an unusable key.
bool rsa_verify(RsaPublicKey const&, Hash, ByteView digest, ByteView signature);

/// The server's side of `rsa_verify`.
struct RsaPrivateKey {
    std::string pem;

    /// A key of more primes is found many times sooner, and its public half is the same in form.
    static RsaPrivateKey generate(unsigned bits, unsigned primes = 2);
    Result<RsaPublicKey> public_key() const;
    Result<Bytes> sign(Hash, ByteView digest) const;
};

} // namespace crypto
