/*
 * Creates P-256 keys with certificates signed by SHA-256, and returns both as PEM text. An
 * authority signs itself; a server's certificate is signed by an authority whose PEM text is
 * parsed back first. Both take the same path and differ in the issuer and the extensions.
 */
#include "system/net/certificates.h"

#include "system/clock.h"
#include "system/net/address.h"
#include "system/openssl.h"
#include "system/random.h"
#include "system/strings.h"

#include <openssl/x509v3.h>

namespace net {
namespace {

using namespace openssl;

// The start is backdated by a day, so that a peer whose clock runs up to 24 hours behind accepts a
// new certificate.
constexpr auto clock_skew = 24h;
constexpr auto lifetime = 24h * 3650;

struct Extension {
    int id;
    std::string value;
};

struct Issuer {
    Certificate certificate;
    Key key;
};

/// Without an issuer, the certificate is self-signed.
Identity make_identity(std::string const& name, Issuer const* issuer, std::vector<Extension> const& extensions)
{
    Key const key(EVP_EC_gen("P-256"));
    Certificate const certificate(X509_new());
    expect(key && certificate);
    auto* const made = certificate.get();
    auto* const signer = issuer ? issuer->certificate.get() : made;

    X509_set_version(made, X509_VERSION_3);
    ASN1_INTEGER_set_uint64(X509_get_serialNumber(made), read_big_endian<std::uint64_t>(secure_random().bytes<8>()));
    X509_gmtime_adj(X509_getm_notBefore(made), -clock_skew / 1s);
    X509_gmtime_adj(X509_getm_notAfter(made), lifetime / 1s);
    X509_set_pubkey(made, key.get());
    X509_NAME_add_entry_by_txt(X509_get_subject_name(made), "CN", MBSTRING_UTF8, as_bytes(name).data(), -1, -1, 0);
    // The subject must be set by now: a self-signed certificate copies its own name here.
    X509_set_issuer_name(made, X509_get_subject_name(signer));

    X509V3_CTX context;
    // The key identifiers "hash" and "keyid" are computed from the certificates in this context,
    // so the public key must already be set.
    X509V3_set_ctx(&context, signer, made, nullptr, nullptr, 0);
    for (auto const& [id, value] : extensions) {
        Owned<X509_EXTENSION, X509_EXTENSION_free> const extension(
            X509V3_EXT_conf_nid(nullptr, &context, id, value.c_str()));
        // The certificate stores a copy, so the loop frees its own extension.
        expect(extension && X509_add_ext(made, extension.get(), -1));
    }

    // Signing comes last, because the signature covers everything set above.
    expect(X509_sign(made, issuer ? issuer->key.get() : key.get(), EVP_sha256()));
    return {to_pem(certificate), to_pem(key)};
}

} // namespace

Identity make_authority(std::string const& name)
{
    return make_identity(name, nullptr,
                         {{NID_basic_constraints, "critical,CA:TRUE"},
                          {NID_key_usage, "critical,keyCertSign"},
                          {NID_subject_key_identifier, "hash"}});
}

// The list must not be empty: its first host becomes the subject, and at(0) throws without one.
Result<Identity> issue_identity(Identity const& authority, std::vector<std::string> const& hosts)
{
    Issuer issuer;
    issuer.certificate = TRY(read_certificate(authority.certificate_pem));
    issuer.key = TRY(read_key(authority.key_pem));

    std::vector<std::string> names;
    for (auto const& host : hosts)
        names.push_back((Address::parse(host, 0) ? "IP:" : "DNS:") + host);
    return make_identity(hosts.at(0), &issuer,
                         {{NID_basic_constraints, "critical,CA:FALSE"},
                          {NID_ext_key_usage, "serverAuth"},
                          {NID_authority_key_identifier, "keyid"},
                          {NID_subject_alt_name, strings::join(names, ",")}});
}

} // namespace net
