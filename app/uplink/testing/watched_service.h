#pragma once

#include "app/uplink/uplink_setting.h"
#include "realm/testing/quiet_realm.h"

#include <condition_variable>

namespace app {

/// A realm whose Live service records its requests, and can be made to fail or to stall.
class WatchedService : public realm::QuietRealm {
public:
    WatchedService() { watch(); }
    ~WatchedService();

    /// Returns settings for a Live link that publishes to this service.
    UplinkSetting setting(Environment::Variables = {}, Clock const& = real_clock()) const;
    Path data_folder() const { return realm_folder / "user"; }

    void restart();
    /// Sets the response to every request. Without one, the service answers as usual again.
    void answer_with(std::optional<http::Response>);
    /// While the service stalls, requests get no answer.
    void stall(bool);

    std::vector<http::Incoming> requests() const;
    /// Waits for a request whose body contains the text. Throws if none comes.
    void await_request(std::string_view text);
    /// Fetches the page at this address.
    static std::string page(std::string const& url);

private:
    void watch();

    mutable std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<http::Incoming> requests_;
    std::optional<http::Response> answer_;
    bool stalls_ = false;
};

} // namespace app
