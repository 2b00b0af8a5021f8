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

/// A client that has proved who it is, on a connection that is protected in both directions.
struct NativeGuest {
    Account account;
    std::shared_ptr<NativeLink> link;
};

/// The server's side of the native sign-in. Any number of threads may use it at once.
class NativeGate {
public:
    /// The error codes with which a client is turned away.
    static constexpr std::uint16_t not_admitted_code = 64;
    static constexpr std::uint16_t wrong_proof_code = 10;

    /// The key with which the server proves its address is kept in the folder, and made if it isn't there.
    static Result<NativeGate> open(Path const& folder);

    /// Enters what a client has to know beforehand: the public key, the labels and the module ids.
    void describe(ServiceProfile&) const;

    /// What the front door puts into the hand-off as "logon_response".
    Bytes logon_response(Account const&) const;

    /// Holds the whole conversation. A client that the front door didn't admit is told so before the call fails.
    CoreResult<NativeGuest> admit(net::TcpStream, Admissions const&) const;
    CoreResult<NativeGuest> admit(std::unique_ptr<net::Stream>, Admissions const&) const;

    sc2::LogonConstants const& constants() const { return constants_; }

    /// The proof that this server is the one at the loopback address.
    Bytes const& thumbprint() const { return thumbprint_; }

private:
    NativeGate(sc2::LogonConstants, Bytes thumbprint);

    sc2::LogonConstants constants_;
    Bytes thumbprint_;
};

} // namespace realm
