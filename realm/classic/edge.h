#pragma once
#include "core/classic/game.h"
#include "realm/classic/link.h"
#include "realm/premises.h"

namespace realm {

/// One game's chat behind the classic edge.
struct ClassicService {
    classic::ClassicGame const& game;
    /// Runs on the connection's thread, from the first request until the connection ends.
    std::function<void(ClassicLink&)> serve;
};

/// The one port to which the classic games are handed off. The end of the request's path chooses the service.
class ClassicEdge {
public:
    /// Enters itself into the profile.
    static Result<ClassicEdge> open(Premises&, std::vector<ClassicService>);

    /// What a hand-off names.
    std::string address() const;
    void cut_connections() { server_.cut_connections(); }

private:
    explicit ClassicEdge(net::Server server) : server_(std::move(server)) {}

    net::Server server_;
};

} // namespace realm
