#pragma once
#include "core/classic/game.h"
#include "realm/classic/link.h"
#include "realm/premises.h"

namespace realm {

/// The chat service of one classic game.
struct ClassicService {
    classic::ClassicGame const& game;
    /// Runs on the connection's thread, from the first request until the connection ends.
    std::function<void(ClassicLink&)> serve;
};

/// The WebSocket server for all classic games. The end of the request's path selects the game.
class ClassicEdge {
public:
    /// Also writes the client's settings for the edge into the profile.
    static Result<ClassicEdge> open(Premises&, std::vector<ClassicService>);

    /// The URL that the front door's hand-off gives to clients.
    std::string address() const;
    void cut_connections() { server_.cut_connections(); }

private:
    explicit ClassicEdge(net::Server server) : server_(std::move(server)) {}

    net::Server server_;
};

} // namespace realm
