#pragma once

#include "system/crypto.h"
#include "system/result.h"

#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

#include <memory>

/// Shared by the files of `system/` that call OpenSSL.
namespace openssl {

template <auto Free>
struct Freer {
    template <class T>
    void operator()(T* object) const
    {
        Free(object);
    }
};

template <class T, auto Free>
using Owned = std::unique_ptr<T, Freer<Free>>;

using Bio = Owned<BIO, BIO_free>;
using Key = Owned<EVP_PKEY, EVP_PKEY_free>;
using Certificate = Owned<X509, X509_free>;

/// Panics on failure. For calls that can only fail when memory runs out.
inline void expect(bool succeeded)
{
    if (!succeeded)
        panic("the cryptographic library must work");
}

/// The reason why the last OpenSSL call failed. Clears the thread's error queue.
std::string take_error_text();

EVP_MD const* algorithm(crypto::Hash);

/// Returns a reader of `text`, which must outlive the reader.
Bio reader_of(std::string_view text);
Result<Key> read_key(std::string_view pem);
Result<Certificate> read_certificate(std::string_view pem);
std::string to_pem(Key const&);
std::string to_pem(Certificate const&);

} // namespace openssl
