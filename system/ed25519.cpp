#include "system/ed25519.h"

#include "system/openssl.h"

namespace crypto::ed25519 {
namespace {

using namespace openssl;
using Number = Owned<BIGNUM, BN_free>;

constexpr auto field_prime = "7fffffffffffffffffffffffffffffffffffffffffffffffffffffffffffffed";
constexpr auto group_order = "1000000000000000000000000000000014def9dea2f79cd65812631a5cf5d3ed";
constexpr auto curve_constant = "52036cee2b6ffe738cc740797779e89800700a4d4141d8ab75eb4dca135978a3";
constexpr int sign_bit = 255;

Number from_digits(char const* hexadecimal)
{
    BIGNUM* number = nullptr;
    expect(BN_hex2bn(&number, hexadecimal));
    return Number(number);
}

Number from_little_endian(ByteView bytes)
{
    Number number(BN_lebin2bn(bytes.data(), static_cast<int>(bytes.size()), nullptr));
    expect(number != nullptr);
    return number;
}

/// What the y of an encoded point tells, on the curve y² - x² = 1 + d·x²·y². The sign of x never matters here.
class Ordinate {
public:
    explicit Ordinate(ByteView encoded) : y_(from_little_endian(encoded)) { BN_clear_bit(y_.get(), sign_bit); }

    /// x² = (y² - 1) / (d·y² + 1), and a quotient is a square just if the product is.
    bool has_point() const
    {
        auto const yy = times(y_, y_);
        auto const product = times(minus(yy, one_), plus(times(d_, yy), one_));
        return BN_kronecker(product.get(), prime_.get(), context_.get()) >= 0;
    }

    /// The orders 1 and 2 have y² = 1, the order 4 has y = 0, and the order 8 has x² = -y²: d·y⁴ + 2·y² = 1.
    bool has_small_order() const
    {
        auto const yy = times(y_, y_);
        auto const of_order_eight = minus(plus(times(d_, times(yy, yy)), plus(yy, yy)), one_);
        return BN_is_zero(times(times(y_, minus(yy, one_)), of_order_eight).get());
    }

private:
    Number in_field(decltype(BN_mod_mul)* operation, Number const& a, Number const& b) const
    {
        Number result(BN_new());
        expect(result && operation(result.get(), a.get(), b.get(), prime_.get(), context_.get()));
        return result;
    }

    Number plus(Number const& a, Number const& b) const { return in_field(BN_mod_add, a, b); }
    Number minus(Number const& a, Number const& b) const { return in_field(BN_mod_sub, a, b); }
    Number times(Number const& a, Number const& b) const { return in_field(BN_mod_mul, a, b); }

    Number y_;
    Number one_ = from_digits("1");
    Number d_ = from_digits(curve_constant);
    Number prime_ = from_digits(field_prime);
    Owned<BN_CTX, BN_CTX_free> context_{BN_CTX_new()};
};

bool is_sound_point(ByteView encoded)
{
    return is_point(encoded) && !Ordinate(encoded).has_small_order();
}

bool equation_holds(ByteView public_key, ByteView message, ByteView signature)
{
    Key const key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, public_key.data(), public_key.size()));
    Owned<EVP_MD_CTX, EVP_MD_CTX_free> const context(EVP_MD_CTX_new());
    bool const holds =
        key && context && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
        EVP_DigestVerify(context.get(), signature.data(), signature.size(), message.data(), message.size()) == 1;
    ERR_clear_error();
    return holds;
}

} // namespace

bool is_point(ByteView encoded)
{
    return encoded.size() == key_size && Ordinate(encoded).has_point();
}

Verdict verify(ByteView public_key, ByteView message, ByteView signature)
{
    if (signature.size() != signature_size)
        return Verdict::Mismatch;
    auto const commitment = signature.first(key_size);
    auto const scalar = from_little_endian(signature.subspan(key_size));
    if (BN_cmp(scalar.get(), from_digits(group_order).get()) >= 0)
        return Verdict::UnreducedScalar;
    bool const valid =
        is_sound_point(public_key) && is_sound_point(commitment) && equation_holds(public_key, message, signature);
    return valid ? Verdict::Valid : Verdict::Mismatch;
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
