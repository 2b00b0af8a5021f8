#pragma once

#include "realm/front_door/notary.h"
#include "realm/live/feed_page.h"
#include "system/http/server.h"

#include <mutex>

namespace realm {

class Premises;

/// The server of the Live link: registers feeds, takes their events and shows each feed as a web page. It uses plain
/// HTTP, so that a browser opens the page without trusting the realm's certificates. Any thread may use it.
class LiveService {
public:
    /// Called with each request before the service handles it, on the connection's thread. May return a response in
    /// place of the service's own, or delay it.
    using Interceptor = std::function<std::optional<http::Response>(http::Incoming const&)>;

    /// Also writes the service's address into the profile. Feeds survive a restart, but their lines don't.
    static Result<std::unique_ptr<LiveService>> open(Premises&);

    std::string endpoint() const;
    void intercept(Interceptor);

private:
    explicit LiveService(Notary notary) : notary_(std::move(notary)) {}

    http::Response answer(http::Incoming const&);
    http::Response register_feed() const;
    http::Response take_events(http::Incoming const&);
    http::Response show(std::string const& feed_id);

    Notary const notary_;
    mutable std::mutex mutex_;
    std::string endpoint_;
    Interceptor interceptor_;
    std::map<std::string, FeedPage> pages_;
    std::optional<net::Server> server_; ///< Declared last: its threads end before the members that they use.
};

} // namespace realm
