/*
 * Accepts connections on one thread and serves each on another. The accept loop and the cutting of
 * connections share a list, guarded by a mutex. Shutting down the listener ends the accept loop,
 * and shutting down the sockets ends the serving threads' blocked calls.
 */
#include "system/net/server.h"

#include <atomic>
#include <list>
#include <mutex>
#include <thread>

namespace net {

struct Server::Running {
    struct Connection {
        ShutdownHandle handle;
        std::atomic<bool> finished = false;
        // Declared last, so that it is destroyed and joined first, while the thread can still set
        // the flag above.
        std::jthread thread;
    };

    Running(Listener opened, Serve serve_one)
        : listener(std::move(opened)), serve(std::move(serve_one)), acceptor([this] { accept_all(); })
    {}

    ~Running()
    {
        // Once the acceptor has ended, no connection can be added, so the cut reaches them all.
        // The list's destructor then joins the threads, which requires serve to return after its
        // connection closes.
        listener.shutdown_handle().shutdown();
        acceptor.join();
        cut_connections();
    }

    void accept_all()
    {
        while (auto stream = listener.accept()) {
            std::scoped_lock const lock(mutex);
            connections.remove_if([](Connection const& connection) { return connection.finished.load(); });
            // A list never moves its elements, so the thread's reference stays valid.
            auto& connection = connections.emplace_back();
            connection.handle = stream->shutdown_handle();
            connection.thread = std::jthread([this, &connection, accepted = *std::move(stream)]() mutable {
                serve(std::move(accepted));
                connection.finished = true;
            });
        }
    }

    void cut_connections()
    {
        std::scoped_lock const lock(mutex);
        for (auto const& connection : connections)
            connection.handle.shutdown();
    }

    Listener listener;
    Serve serve;
    std::mutex mutex;
    std::list<Connection> connections;
    // Declared last, because its thread uses the other members as soon as it starts.
    std::thread acceptor;
};

Result<Server> Server::start(std::uint16_t port, Serve serve)
{
    auto listener = TRY(Listener::open(port));
    return Server(std::make_unique<Running>(std::move(listener), std::move(serve)));
}

Server::Server(std::unique_ptr<Running> running) : running_(std::move(running)) {}
Server::Server(Server&&) noexcept = default;
Server& Server::operator=(Server&&) noexcept = default;
Server::~Server() = default;

std::uint16_t Server::port() const
{
    return running_->listener.port();
}

void Server::cut_connections()
{
    running_->cut_connections();
}

} // namespace net
