#pragma once
#include "core/games/sc2/native/proof.h"
#include "realm/account.h"
#include "realm/native/link.h"
#include "system/net/tcp.h"
#include "system/path.h"

#include <memory>

class ServiceProfile;

namespace realm {

class Admissions;

/// A signed-in client, on a connection that is encrypted in both directions.
struct NativeGuest {
    Account account;
    std::shared_ptr<NativeLink> link;
};

/// The server's side of the native sign-in. Any number of threads may use it at once.
class NativeGate {
public:
    /// The error codes that refused clients get.
    static constexpr std::uint16_t not_admitted_code = 64;
    static constexpr std::uint16_t wrong_proof_code = 10;

    /// Reads the key that signs the server's address from the folder, or creates it there.
    static Result<NativeGate> open(Path const& folder);

    /// Writes what a client must know in advance into the profile: the public key, the labels and the module ids.
    void describe(ServiceProfile&) const;

    /// The value of "logon_response" in the front door's hand-off.
    Bytes logon_response(Account const&) const;

    /// Runs the whole sign-in. A client that the front door didn't admit gets an error code before the call fails.
    CoreResult<NativeGuest> admit(net::TcpStream, Admissions const&) const;
    CoreResult<NativeGuest> admit(std::unique_ptr<net::Stream>, Admissions const&) const;

    sc2::LogonConstants const& constants() const { return constants_; }

    /// The signature that proves the server's loopback address to the client.
    Bytes const& thumbprint() const { return thumbprint_; }

private:
    NativeGate(sc2::LogonConstants, Bytes thumbprint);

    sc2::LogonConstants constants_;
    Bytes thumbprint_;
};

} // namespace realm
