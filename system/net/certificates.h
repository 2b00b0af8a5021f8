#pragma once

#include "system/result.h"

#include <string>
#include <vector>

namespace net {

/// Root certificates that a client trusts in addition to the system's.
struct TrustRoots {
    std::string pem; ///< Any number of certificates.
};

/// A certificate with its private key.
struct Identity {
    std::string certificate_pem;
    std::string key_pem;
};

/// A new certificate authority, for a service on this machine.
Identity make_authority(std::string const& name);

/// A server's identity for these names ("localhost", "*.realm.localhost") and addresses ("127.0.0.1").
Result<Identity> issue_identity(Identity const& authority, std::vector<std::string> const& hosts);

} // namespace net
