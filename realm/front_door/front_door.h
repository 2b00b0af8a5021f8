#pragma once
#include "realm/front_door/visit.h"
#include "realm/hosts.h"
#include "realm/premises.h"

#include <memory>
#include <mutex>

namespace realm {

/// Where a client signs in: the RPC service on a secure WebSocket, and the web site to which it sends the user.
class FrontDoor {
public:
    /// Enters itself into the profile. `resources` has the web site's typefaces and pictures.
    static Result<std::unique_ptr<FrontDoor>> open(Premises&, Path const& resources, HandOff);

    /// For the clients that come from now on.
    void follow(FrontDoorScript);
    void cut_connections() { rpc_->cut_connections(); }

private:
    FrontDoor(VisitSetting setting, net::Identity identity)
        : identity_(std::move(identity)), setting_(std::move(setting))
    {}

    void serve(net::TcpStream);

    net::Identity const identity_;
    std::mutex mutex_;
    VisitSetting setting_;
    std::optional<net::Server> site_;
    std::optional<net::Server> rpc_;
};

} // namespace realm
