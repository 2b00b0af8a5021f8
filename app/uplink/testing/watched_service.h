#pragma once

#include "app/uplink/uplink_setting.h"
#include "realm/testing/quiet_realm.h"

#include <condition_variable>

namespace app {

/// A realm whose Live service keeps the requests it gets, and can be made to fail or to stall.
class WatchedService : public realm::QuietRealm {
public:
    WatchedService() { watch(); }
    ~WatchedService();

    /// A client of this service, whose user has a folder of their own.
    UplinkSetting setting(Environment::Variables = {}, Clock const& = real_clock()) const;
    Path data_folder() const { return realm_folder / "user"; }

    void restart();
    /// With nothing, the service answers as usual again.
    void answer_with(std::optional<http::Response>);
    /// While it stalls, every request is held unanswered.
    void stall(bool);

    std::vector<http::Incoming> requests() const;
    /// Until a request has come whose body holds the text. Throws if none does.
    void await_request(std::string_view text);
    /// The page at that address.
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
