#include "system/ed25519.h"

#include "system/openssl.h"

#include <sodium.h>

#include <algorithm>
#include <array>

namespace crypto::ed25519 {
namespace {

using namespace openssl;

/// Must run before any other call of libsodium. Repeated calls do nothing.
void initialise()
{
    expect(sodium_init() >= 0);
}

/// Whether the scalar is below the group order. Adding zero returns the scalar modulo that order.
bool is_reduced(ByteView scalar)
{
    constexpr std::array<std::uint8_t, crypto_core_ed25519_SCALARBYTES> zero{};
    auto sum = zero;
    crypto_core_ed25519_scalar_add(sum.data(), scalar.data(), zero.data());
    return std::ranges::equal(sum, scalar);
}

} // namespace

bool is_point(ByteView encoded)
{
    initialise();
    // Adding accepts every point on the curve. `crypto_core_ed25519_is_valid_point` accepts only the main subgroup.
    std::array<std::uint8_t, key_size> sum{};
    return encoded.size() == key_size && crypto_core_ed25519_add(sum.data(), encoded.data(), encoded.data()) == 0;
}

Verdict verify(ByteView public_key, ByteView message, ByteView signature)
{
    initialise();
    if (public_key.size() != key_size || signature.size() != signature_size)
        return Verdict::Mismatch;
    if (!is_reduced(signature.subspan(key_size)))
        return Verdict::UnreducedScalar;
    auto const status =
        crypto_sign_verify_detached(signature.data(), message.data(), message.size(), public_key.data());
    return status == 0 ? Verdict::Valid : Verdict::Mismatch;
}

PrivateKey PrivateKey::generate()
{
    Key const key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"));
    expect(key != nullptr);
    return {to_pem(key)};
}

Result<Bytes> PrivateKey::public_key() const
{
    auto const key = TRY(read_key(pem));
    Bytes bytes(key_size);
    auto size = bytes.size();
    if (!EVP_PKEY_is_a(key.get(), "ED25519") || EVP_PKEY_get_raw_public_key(key.get(), bytes.data(), &size) != 1)
        return fail("not an Ed25519 key");
    return bytes;
}

} // namespace crypto::ed25519
