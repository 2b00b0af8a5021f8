#pragma once

#include "system/net/tcp.h"

#include <functional>

namespace net {

/// Accepts connections on a loopback port and serves each on its own thread. The destructor closes all connections and
/// waits for their threads.
class Server {
public:
    using Serve = std::function<void(TcpStream)>;

    /// Port 0 lets the system choose.
    static Result<Server> start(std::uint16_t port, Serve);

    Server(Server&&) noexcept;
    Server& operator=(Server&&) noexcept;
    ~Server();

    std::uint16_t port() const;

    /// Closes all current connections, like a network failure, but keeps accepting new ones.
    void cut_connections();

private:
    struct Running;
    explicit Server(std::unique_ptr<Running>);

    std::unique_ptr<Running> running_;
};

} // namespace net
