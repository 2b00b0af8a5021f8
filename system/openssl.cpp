#include "system/openssl.h"

namespace openssl {
namespace {

std::string text_of(Bio const& written)
{
    char* text = nullptr;
    auto const size = BIO_get_mem_data(written.get(), &text);
    return {text, static_cast<std::size_t>(size)};
}

} // namespace

std::string take_error_text()
{
    auto const* const reason = ERR_reason_error_string(ERR_peek_last_error());
    ERR_clear_error();
    return reason ? reason : "unknown reason";
}

EVP_MD const* algorithm(crypto::Hash hash)
{
    switch (hash) {
    case crypto::Hash::Sha1: return EVP_sha1();
    case crypto::Hash::Sha256: return EVP_sha256();
    case crypto::Hash::Sha512: return EVP_sha512();
    case crypto::Hash::Sha512_256: break;
    }
    return EVP_sha512_256();
}

Bio reader_of(std::string_view text)
{
    return Bio(BIO_new_mem_buf(text.empty() ? "" : text.data(), static_cast<int>(text.size())));
}

Result<Key> read_key(std::string_view pem)
{
    if (Key key{PEM_read_bio_PrivateKey(reader_of(pem).get(), nullptr, nullptr, nullptr)})
        return key;
    return fail("not a private key: " + take_error_text());
}

Result<Certificate> read_certificate(std::string_view pem)
{
    if (Certificate certificate{PEM_read_bio_X509(reader_of(pem).get(), nullptr, nullptr, nullptr)})
        return certificate;
    return fail("not a certificate: " + take_error_text());
}

std::string to_pem(Key const& key)
{
    Bio const out(BIO_new(BIO_s_mem()));
    expect(PEM_write_bio_PrivateKey(out.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr));
    return text_of(out);
}

std::string to_pem(Certificate const& certificate)
{
    Bio const out(BIO_new(BIO_s_mem()));
    expect(PEM_write_bio_X509(out.get(), certificate.get()));
    return text_of(out);
}

} // namespace openssl
