#pragma once

#include "realm/front_door/notary.h"
#include "realm/live/feed_page.h"
#include "system/http/server.h"

#include <mutex>

namespace realm {

class Premises;

/// The other end of the Live link: registers feeds, takes their events and shows each as a page. It speaks plain HTTP,
/// so that a browser opens the page without knowing the realm's authority. Any thread may use it.
class LiveService {
public:
    /// Sees every request first, on the connection's thread, and may answer in the service's place or take its time.
    using Interceptor = std::function<std::optional<http::Response>(http::Incoming const&)>;

    /// Enters its address in the profile. Feeds outlast a restart; their lines don't.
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
    std::optional<net::Server> server_; ///< Last, so that its threads end before what they use.
};

} // namespace realm
