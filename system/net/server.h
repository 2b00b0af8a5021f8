#pragma once

#include "system/net/tcp.h"

#include <functional>

namespace net {

/// Serves each connection to a loopback port on a thread of its own. Dropping it cuts them all and waits for them.
class Server {
public:
    using Serve = std::function<void(TcpStream)>;

    /// Port 0 lets the system choose.
    static Result<Server> start(std::uint16_t port, Serve);

    Server(Server&&) noexcept;
    Server& operator=(Server&&) noexcept;
    ~Server();

    std::uint16_t port() const;

    /// Ends the present connections, as a broken line would, and goes on taking new ones.
    void cut_connections();

private:
    struct Running;
    explicit Server(std::unique_ptr<Running>);

    std::unique_ptr<Running> running_;
};

} // namespace net
