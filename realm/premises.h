#pragma once
#include "system/net/certificates.h"
#include "system/net/server.h"
#include "system/service_profile.h"

#include <functional>

namespace realm {

/// A realm's folder, and what is kept there so that a restarted realm is the same one: its certificate authority,
/// its ports and the profile that leads a client to it.
class Premises {
public:
    using Listen = std::function<Result<net::Server>(std::uint16_t port)>;

    static Result<Premises> open(Path const& folder);

    /// Starts a server on the port that it had last time or, where that can't be had, on any.
    Result<net::Server> reopen(std::string_view server_name, Listen const&);

    /// A server's certificate, from the authority that the profile names.
    Result<net::Identity> identity_for(std::vector<std::string> const& hosts) const;

    /// Writes the profile and the ports down.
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
