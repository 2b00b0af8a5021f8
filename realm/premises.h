#pragma once
#include "system/net/certificates.h"
#include "system/net/server.h"
#include "system/service_profile.h"

#include <functional>

namespace realm {

/// Names below "localhost" always mean this machine.
namespace host {
constexpr auto domain = "localhost";
constexpr auto front_door = "door.localhost";
constexpr auto sign_in = "login.localhost";
constexpr auto depot = "depot.localhost";
} // namespace host

/// A realm's folder, and what is kept there so that a restarted realm is the same one: its certificate authority,
/// its ports and the profile that leads a client to it.
class Premises {
public:
    using Listen = std::function<Result<net::Server>(std::uint16_t port)>;

    static Result<Premises> open(Path const& folder);

    /// Starts a server on the port that it had last time or, where that can't be had, on any.
    Result<net::Server> reopen(std::string_view server_name, Listen const&);

    /// Writes the profile and the ports down.
    Result<> publish() const;

    Path const& folder() const { return folder_; }
    Path profile_file() const { return folder_ / ServiceProfile::file_name; }
    /// For all of the realm's hosts.
    net::Identity const& identity() const { return identity_; }
    ServiceProfile& profile() { return profile_; }
    ServiceProfile const& profile() const { return profile_; }

private:
    Premises(Path folder, net::Identity identity) : folder_(std::move(folder)), identity_(std::move(identity)) {}

    Path folder_;
    net::Identity identity_;
    ServiceProfile profile_;
    ServiceProfile ports_;
};

} // namespace realm
