#pragma once
#include "realm/front_door/visit.h"
#include "realm/hosts.h"
#include "realm/premises.h"

#include <memory>
#include <mutex>

namespace realm {

/// The server at which clients sign in: RPC on a secure WebSocket, and the web site with the sign-in page.
class FrontDoor {
public:
    /// Also writes the front door's addresses into the profile. `resources` has the web site's fonts and pictures.
    static Result<std::unique_ptr<FrontDoor>> open(Premises&, Path const& resources, HandOff);

    /// Sets the behaviour towards clients that connect from now on.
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
