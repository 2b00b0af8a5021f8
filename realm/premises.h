#pragma once
#include "system/net/certificates.h"
#include "system/net/server.h"
#include "system/service_profile.h"

#include <functional>

namespace realm {

/// A realm's folder. It keeps the certificate authority, the ports and the service profile, so that clients of an
/// earlier run can still connect after a restart.
class Premises {
public:
    using Listen = std::function<Result<net::Server>(std::uint16_t port)>;

    static Result<Premises> open(Path const& folder);

    /// Starts a server on its port of the last run, or on any port if that one isn't available.
    Result<net::Server> reopen(std::string_view server_name, Listen const&);

    /// Issues a server certificate, signed by the authority that the profile names.
    Result<net::Identity> identity_for(std::vector<std::string> const& hosts) const;

    /// Writes the profile and the ports to the folder.
    Result<> publish() const;

    Path const& folder() const { return folder_; }
    Path profile_file() const { return folder_ / ServiceProfile::file_name; }
    ServiceProfile& profile() { return profile_; }
    ServiceProfile const& profile() const { return profile_; }

private:
    Premises(Path folder, net::Identity authority) : folder_(std::move(folder)), authority_(std::move(authority)) {}

    Path folder_;
    net::Identity authority_;
    ServiceProfile profile_;
    ServiceProfile ports_;
};

} // namespace realm
