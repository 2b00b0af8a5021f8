/*
 * Holds the checks and derivations behind a native logon. The constants come from the service
 * profile, and each is accepted only at its exact size. They serve to verify the server's
 * signature over its address. Separately, the session seed and the two challenges yield the key
 * material, from which the proofs of both sides are then computed.
 */
#include "core/games/sc2/native/proof.h"

#include "core/games/sc2/native/endpoint.h"
#include "system/service_profile.h"
#include "system/signatures.h"

namespace sc2 {
namespace {

CoreResult<> check_size(ByteView bytes, std::size_t size, std::string_view label)
{
    if (bytes.size() != size)
        return fail(CoreError::Native, "{} is {} bytes; expected {}", label, bytes.size(), size);
    return {};
}

// Names the profile field in the error, so that a wrong entry can be found from the message.
CoreResult<Bytes> sized(Bytes bytes, std::size_t size, ServiceField field)
{
    TRY(check_size(bytes, size, fmt::format("the service profile's {}", field.name)));
    return bytes;
}

CoreResult<Bytes> hex_field(ServiceProfile const& profile, ServiceField field, std::size_t size)
{
    return sized(TRY(profile.bytes(field)), size, field);
}

CoreResult<Bytes> text_field(ServiceProfile const& profile, ServiceField field, std::size_t size)
{
    return sized(to_bytes(TRY(profile.text(field))), size, field);
}

// Converts between the least-significant-first order of the stored key and signature and the
// opposite order that the RSA code takes.
Bytes reversed(ByteView bytes)
{
    return {bytes.rbegin(), bytes.rend()};
}

// The values 0 and 1 go into the digests as marks, so reordering the enumerators would change all
// keys and proofs.
enum class Side : std::uint8_t { Client, Server };

/// Each side's digest covers its mark, its own challenge and then the other's.
void append_digest(SecretBuffer& to, ByteView key, Side side, ByteView own_challenge, ByteView other_challenge)
{
    std::uint8_t const mark[] = {static_cast<std::uint8_t>(side)};
    auto digest = crypto::hmac_sha256(key, {mark, own_challenge, other_challenge});
    append(to, digest);
    // The local copy is key material too and must not stay on the stack.
    wipe(digest.data(), digest.size());
}

} // namespace

// The first missing or wrongly sized field ends the reading with an error, so a partly filled
// result is never returned.
CoreResult<LogonConstants> LogonConstants::read_from(ServiceProfile const& profile)
{
    using namespace service_field;
    LogonConstants constants;
    constants.thumbprint_module_id = TRY(hex_field(profile, native_thumbprint_module_id, module_id_size));
    constants.session_module_id = TRY(hex_field(profile, native_session_module_id, module_id_size));
    constants.server_proof_key = TRY(hex_field(profile, native_server_proof_key, server_key_size));
    constants.thumbprint_label = TRY(text_field(profile, native_thumbprint_label, thumbprint_label_size));
    constants.protection.inbound = TRY(hex_field(profile, native_inbound_key_label, key_label_size));
    constants.protection.outbound = TRY(hex_field(profile, native_outbound_key_label, key_label_size));
    return constants;
}

// Mirrors read_from field by field. The thumbprint label is written as text because it is read
// back as text; the others are hex.
void LogonConstants::write_to(ServiceProfile& profile) const
{
    using namespace service_field;
    profile.set(native_thumbprint_module_id, to_hex(thumbprint_module_id));
    profile.set(native_session_module_id, to_hex(session_module_id));
    profile.set(native_server_proof_key, to_hex(server_proof_key));
    profile.set(native_thumbprint_label, std::string(as_text(thumbprint_label)));
    profile.set(native_inbound_key_label, to_hex(protection.inbound));
    profile.set(native_outbound_key_label, to_hex(protection.outbound));
}

// The address bytes come first, then the label. Signer and verifier must agree on this order.
crypto::Digest<64> thumbprint_digest(LogonConstants const& constants, net::Address const& server)
{
    return crypto::sha512({peer_address_bytes(server), constants.thumbprint_label});
}

bool verify_server_thumbprint(LogonConstants const& constants, net::Address const& server, ByteView signature)
{
    constexpr std::uint8_t top_bit = 0x80;
    // The exponent bytes 01 00 01 are 65537.
    crypto::RsaPublicKey const key{.modulus = reversed(constants.server_proof_key), .exponent = {0x01, 0x00, 0x01}};
    // The size is compared first, so an empty key never reaches modulus[0]. A set top bit in 512
    // bytes means a modulus of the full 4096 bits.
    bool const key_has_full_size = key.modulus.size() == LogonConstants::server_key_size && key.modulus[0] >= top_bit;
    return key_has_full_size && signature.size() == key.modulus.size() &&
           crypto::rsa_verify(key, crypto::Hash::Sha512, thumbprint_digest(constants, server), reversed(signature));
}

// The content size excludes the phase byte, so a challenge of 16 bytes arrives as a message of 17.
// The result points into the message and is valid only as long as it.
std::optional<ByteView> phase_content(ByteView message, ProofPhase phase, std::size_t content_size)
{
    if (message.size() != 1 + content_size || message.front() != static_cast<std::uint8_t>(phase))
        return std::nullopt;
    return message.subspan(1);
}

// All three inputs must have their exact sizes before anything is computed. Swapping the two
// challenges gives different keys, since each digest depends on their order.
CoreResult<NativeSessionKeys> NativeSessionKeys::derive(ByteView seed, ByteView client_challenge,
                                                        ByteView server_challenge)
{
    TRY(check_size(seed, seed_size, "GameUtilities session seed"));
    TRY(check_size(client_challenge, challenge_size, "native client challenge"));
    TRY(check_size(server_challenge, challenge_size, "native server challenge"));

    NativeSessionKeys keys;
    // Two digests of 32 bytes make 64 bytes of key material, the client's half first. Both are
    // keyed with the seed.
    append_digest(keys.key_material_, seed, Side::Client, client_challenge, server_challenge);
    append_digest(keys.key_material_, seed, Side::Server, server_challenge, client_challenge);

    // 1 phase byte, 16 bytes of challenge and a digest of 32 make 49 bytes.
    keys.client_proof_ = {static_cast<std::uint8_t>(ProofPhase::ClientProof)};
    append(keys.client_proof_, client_challenge);
    // The proofs are keyed with the finished key material instead of the seed, so both halves must
    // be in place by now.
    append_digest(keys.client_proof_, keys.key_material_, Side::Client, client_challenge, server_challenge);

    // This message carries no challenge, which leaves 1 + 32 = 33 bytes.
    keys.server_proof_ = {static_cast<std::uint8_t>(ProofPhase::ServerProof)};
    append_digest(keys.server_proof_, keys.key_material_, Side::Server, server_challenge, client_challenge);
    return keys;
}

} // namespace sc2
