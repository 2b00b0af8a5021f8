#pragma once

#include "system/http/server.h"
#include "updater/engine.h"
#include "updater/testing/test_release.h"

#include <map>

namespace updater {

/// The update engine of an installed client 0.1.37, and a web server that replies with exactly the bytes that the test
/// sets.
class TestEngine {
public:
    static constexpr auto feed = "/appcast.xml";
    static constexpr auto archive = "/update.zip";

    /// What the server does after it has sent a reply's bytes.
    enum class Then { Close, Stall, SendForEver };

    /// The default timeouts are longer than any test, so that no step fails by a timeout instead of the tested reason.
    explicit TestEngine(std::string const& public_key, Patience = {1h, 1h, 1h});

    void reply(std::string const& target, std::string bytes, Then = Then::Close);
    /// Replies with this body and status 200.
    void serve(std::string const& target, std::string_view body);
    /// Serves a feed that offers this artifact at the server's archive address.
    void announce(AppcastArtifact, std::string version = "38", std::string display_version = "0.1.38");
    void publish(TestRelease const&, ByteView archive);
    std::vector<http::Incoming> requests() const;

    void send(UpdateCommand command) { engine_->send(command); }
    void drop() { engine_.reset(); }
    /// Waits for the next event and returns it as JSON, or "closed" if the engine has ended.
    std::string next_event();
    /// Sends the command and returns the next outcome.
    std::string outcome_of(UpdateCommand);
    /// Waits for the next event that reports no progress. Returns the kind of event, or the message of an error.
    std::string next_outcome();

    /// Contains only the installation and the cache.
    Path const& home() const { return home_.path(); }
    UpdaterConfig const& config() const { return config_; }

private:
    struct Reply {
        std::string bytes;
        Then then = Then::Close;
    };

    void answer(net::TcpStream);
    std::string address_of(std::string_view target) const;

    TemporaryFolder home_;
    mutable std::mutex mutex_;
    std::map<std::string, Reply> replies_;
    std::vector<http::Incoming> requests_;
    net::Server server_;
    UpdaterConfig config_;
    Channel<UpdateEvent> events_ = Channel<UpdateEvent>::unbounded();
    std::optional<UpdateEngine> engine_;
};

} // namespace updater
