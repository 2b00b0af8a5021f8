#pragma once

#include "system/crypto.h"

namespace crypto {

/// Both numbers are big-endian.
struct RsaPublicKey {
    Bytes modulus;
    Bytes exponent;
};

/// Whether `signature` is the PKCS#1 v1.5 signature of a message with this digest. False for an unusable key.
bool rsa_verify(RsaPublicKey const&, Hash, ByteView digest, ByteView signature);

/// Makes the signatures that `rsa_verify` checks. For servers.
struct RsaPrivateKey {
    std::string pem;

    /// With more than two primes, generating a key is many times faster. The public key has the same form.
    static RsaPrivateKey generate(unsigned bits, unsigned primes = 2);
    Result<RsaPublicKey> public_key() const;
    Result<Bytes> sign(Hash, ByteView digest) const;
};

} // namespace crypto
