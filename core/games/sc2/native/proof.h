#pragma once
#include "core/games/sc2/native/transport.h"
#include "system/crypto.h"
#include "system/net/address.h"
#include "system/secret.h"

#include <cstdint>
#include <optional>

class ServiceProfile;

// Mutual authentication on a native connection. Client and server both know the session seed from the front-door
// sign-in, and each sends a random challenge. The server also signs its own address.

namespace sc2 {

/// The constants that client and server must share in advance.
struct LogonConstants {
    static constexpr std::size_t module_id_size = 40;
    static constexpr std::size_t server_key_size = 512;
    static constexpr std::size_t thumbprint_label_size = 15;
    static constexpr std::size_t key_label_size = 16;

    Bytes thumbprint_module_id;
    Bytes session_module_id;
    /// The modulus of the server's RSA key, least significant byte first.
    Bytes server_proof_key;
    Bytes thumbprint_label;
    /// The directions are those of the client.
    ProtectionLabels protection;

    static CoreResult<LogonConstants> read_from(ServiceProfile const&);
    void write_to(ServiceProfile&) const;
};

/// The digest that the server signs to prove its address.
crypto::Digest<64> thumbprint_digest(LogonConstants const&, net::Address const& server);

/// The least significant byte of the signature comes first.
bool verify_server_thumbprint(LogonConstants const&, net::Address const& server, ByteView signature);

/// The first byte of each message of the session module.
enum class ProofPhase : std::uint8_t { ServerChallenge, ClientProof, ServerProof };

/// The message without its phase byte. Empty if the phase or the size isn't the expected one.
std::optional<ByteView> phase_content(ByteView message, ProofPhase, std::size_t content_size);

/// The key material of one session, and the proofs derived from it. Wiped on destruction.
class NativeSessionKeys {
public:
    static constexpr std::size_t seed_size = 64;
    static constexpr std::size_t challenge_size = 16;
    static constexpr std::size_t proof_size = 32;

    static CoreResult<NativeSessionKeys> derive(ByteView seed, ByteView client_challenge, ByteView server_challenge);

    ByteView key_material() const { return key_material_; }

    /// The session module's messages, each with its phase byte. The client's also contains its challenge.
    ByteView client_proof() const { return client_proof_; }
    ByteView server_proof() const { return server_proof_; }

private:
    NativeSessionKeys() = default;

    SecretBuffer key_material_;
    SecretBuffer client_proof_;
    SecretBuffer server_proof_;
};

} // namespace sc2
