#include "system/signatures.h"

#include "system/openssl.h"

#include <openssl/core_names.h>
#include <openssl/param_build.h>
#include <openssl/rsa.h>

namespace crypto {
namespace {

using namespace openssl;
using Number = Owned<BIGNUM, BN_free>;
using KeyContext = Owned<EVP_PKEY_CTX, EVP_PKEY_CTX_free>;

Number to_number(ByteView bytes)
{
    return Number(BN_bin2bn(bytes.data(), static_cast<int>(bytes.size()), nullptr));
}

Result<Bytes> number_of(Key const& key, char const* name)
{
    BIGNUM* found = nullptr;
    if (!EVP_PKEY_get_bn_param(key.get(), name, &found))
        return fail("not an RSA key");
    Number const number(found);
    Bytes bytes(BN_num_bytes(found));
    BN_bn2bin(found, bytes.data());
    return bytes;
}

Key to_key(RsaPublicKey const& numbers)
{
    auto const modulus = to_number(numbers.modulus);
    auto const exponent = to_number(numbers.exponent);
    Owned<OSSL_PARAM_BLD, OSSL_PARAM_BLD_free> const builder(OSSL_PARAM_BLD_new());
    OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_N, modulus.get());
    OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_E, exponent.get());
    Owned<OSSL_PARAM, OSSL_PARAM_free> const parameters(OSSL_PARAM_BLD_to_param(builder.get()));

    KeyContext const context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr));
    EVP_PKEY* key = nullptr;
    if (EVP_PKEY_fromdata_init(context.get()) > 0)
        EVP_PKEY_fromdata(context.get(), &key, EVP_PKEY_PUBLIC_KEY, parameters.get());
    return Key(key);
}

/// Returns null if the key can't be used for RSA signatures.
KeyContext pkcs1_context(Key const& key, Hash hash, int (*begin)(EVP_PKEY_CTX*))
{
    KeyContext context(key ? EVP_PKEY_CTX_new(key.get(), nullptr) : nullptr);
    bool const ready = context && begin(context.get()) > 0 &&
                       EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) > 0 &&
                       EVP_PKEY_CTX_set_signature_md(context.get(), algorithm(hash)) > 0;
    return ready ? std::move(context) : nullptr;
}

} // namespace

bool rsa_verify(RsaPublicKey const& key, Hash hash, ByteView digest, ByteView signature)
{
    auto const context = pkcs1_context(to_key(key), hash, EVP_PKEY_verify_init);
    return context &&
           EVP_PKEY_verify(context.get(), signature.data(), signature.size(), digest.data(), digest.size()) == 1;
}

RsaPrivateKey RsaPrivateKey::generate(unsigned bits, unsigned primes)
{
    KeyContext const context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr));
    EVP_PKEY* key = nullptr;
    expect(context && EVP_PKEY_keygen_init(context.get()) > 0 &&
           EVP_PKEY_CTX_set_rsa_keygen_bits(context.get(), static_cast<int>(bits)) > 0 &&
           EVP_PKEY_CTX_set_rsa_keygen_primes(context.get(), static_cast<int>(primes)) > 0 &&
           EVP_PKEY_keygen(context.get(), &key) > 0);
    return {to_pem(Key(key))};
}

Result<RsaPublicKey> RsaPrivateKey::public_key() const
{
    auto const key = TRY(read_key(pem));
    auto modulus = TRY(number_of(key, OSSL_PKEY_PARAM_RSA_N));
    auto exponent = TRY(number_of(key, OSSL_PKEY_PARAM_RSA_E));
    return RsaPublicKey{std::move(modulus), std::move(exponent)};
}

Result<Bytes> RsaPrivateKey::sign(Hash hash, ByteView digest) const
{
    auto const key = TRY(read_key(pem));
    auto const context = pkcs1_context(key, hash, EVP_PKEY_sign_init);
    Bytes signature(EVP_PKEY_get_size(key.get()));
    auto size = signature.size();
    if (!context || EVP_PKEY_sign(context.get(), signature.data(), &size, digest.data(), digest.size()) != 1)
        return fail("could not sign: " + take_error_text());
    return signature;
}

} // namespace crypto
