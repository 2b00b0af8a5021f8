#pragma once

#include "system/http/server.h"
#include "updater/engine.h"
#include "updater/testing/test_release.h"

#include <map>

namespace updater {

/// The engine of an installation of 0.1.37, and a web server whose every byte the test decides.
class TestEngine {
public:
    static constexpr auto feed = "/appcast.xml";
    static constexpr auto archive = "/update.zip";

    /// What the server does after it has sent a reply's bytes.
    enum class Then { Close, Stall, SendForEver };

    /// By default it outwaits any test, so that nothing ends by a time limit in place of the reason that is meant.
    explicit TestEngine(std::string const& public_key, Patience = {1h, 1h, 1h});

    void reply(std::string const& target, std::string bytes, Then = Then::Close);
    /// A well-formed response with this body.
    void serve(std::string const& target, std::string_view body);
    /// Serves the feed, with the archive's address filled in.
    void announce(AppcastArtifact, std::string version = "38", std::string display_version = "0.1.38");
    void publish(TestRelease const&, ByteView archive);
    std::vector<http::Incoming> requests() const;

    void send(UpdateCommand command) { engine_->send(command); }
    void drop() { engine_.reset(); }
    /// Waits for it. "closed" when there will be none.
    std::string next_event();
    /// Sends the command and answers the first event that is no progress: its kind, or an error's message.
    std::string outcome_of(UpdateCommand);
    std::string next_outcome();

    /// Holds the installation, the cache and nothing else.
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
