#include "updater/testing/test_engine.h"

#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <fmt/core.h>
#include <nlohmann/json.hpp>

namespace updater {

TestEngine::TestEngine(std::string const& public_key, Patience patience)
    : server_(must(net::Server::start(0, std::bind_front(&TestEngine::answer, this)))),
      config_(must(resolve_update_paths({address_of(feed), public_key, "0.1.37", "Ombrivantel", "id"},
                                        home_ / "root/versions/0.1.37/ombrivantel-app",
                                        Environment({{"XDG_CACHE_HOME", home_ / "cache"}}))))
{
    config_.patience = patience;
    engine_.emplace(UpdateEngine::start(config_, std::move(events_.sender)));
}

std::string TestEngine::address_of(std::string_view target) const
{
    return fmt::format("http://127.0.0.1:{}{}", server_.port(), target);
}

void TestEngine::reply(std::string const& target, std::string bytes, Then then)
{
    std::scoped_lock const lock(mutex_);
    replies_[target] = {std::move(bytes), then};
}

void TestEngine::serve(std::string const& target, std::string_view body)
{
    reply(target, fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", body.size(), body));
}

void TestEngine::announce(AppcastArtifact artifact, std::string version, std::string display_version)
{
    artifact.url = must(Url::parse(address_of(archive)));
    serve(feed, feed_offering({.display_version = std::move(display_version),
                               .version = std::move(version),
                               .notes = "Faster.",
                               .artifact = std::move(artifact)}));
}

void TestEngine::publish(TestRelease const& release, ByteView bytes)
{
    announce(release.describe(bytes));
    serve(archive, as_text(bytes));
}

std::vector<http::Incoming> TestEngine::requests() const
{
    std::scoped_lock const lock(mutex_);
    return requests_;
}

void TestEngine::answer(net::TcpStream stream)
{
    auto const request = http::read_request(stream, hang_limit);
    if (!request)
        return;
    std::unique_lock lock(mutex_);
    requests_.push_back(*request);
    auto const reply = replies_[request->target];
    lock.unlock();

    stream.write(as_bytes(reply.bytes), hang_limit);
    if (reply.then == Then::Stall)
        http::read_request(stream, net::forever);
    for (Bytes const filler(4096, ' '); reply.then == Then::SendForEver && stream.write(filler, hang_limit);) {
    }
}

std::string TestEngine::next_event()
{
    auto const event = events_.receiver.receive_within(hang_limit);
    if (!event && event.error() == NoMessage::Empty)
        throw std::runtime_error("the engine has reported nothing");
    return event ? event->to_json() : "closed";
}

std::string TestEngine::next_outcome()
{
    for (;;) {
        auto const event = nlohmann::json::parse(next_event());
        std::string const kind = event.at("kind");
        if (kind != "checking" && !event.contains("progress"))
            return kind == "error" ? event.value("message", "") : kind;
    }
}

std::string TestEngine::outcome_of(UpdateCommand command)
{
    send(command);
    return next_outcome();
}

} // namespace updater
