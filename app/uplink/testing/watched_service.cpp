/*
 * Puts a handler in front of a realm's Live service, which records each request, holds it while
 * the service stalls, and returns the answer that was set, if any. One mutex guards this state,
 * and one condition variable wakes both the held requests and a test that waits for one.
 */
#include "app/uplink/testing/watched_service.h"

#include "system/http/client.h"
#include "system/testing/results.h"

#include <algorithm>

namespace app {

WatchedService::~WatchedService()
{
    // Held requests are let go before the realm is destroyed. That happens here because the
    // handler uses members that are gone by the time the base class is destroyed.
    stall(false);
    realm.reset();
}

UplinkSetting WatchedService::setting(Environment::Variables variables, Clock const& clock) const
{
    return {Environment(std::move(variables)), data_folder(), must(realm->profile().text(service_field::live_endpoint)),
            std::make_shared<http::NetworkClient>(), clock};
}

void WatchedService::restart()
{
    realm.reset();
    start_realm();
    watch();
}

void WatchedService::watch()
{
    realm->live().intercept([this](http::Incoming const& request) {
        std::unique_lock lock(mutex_);
        requests_.push_back(request);
        changed_.notify_all();
        // Waiting releases the mutex, so a test can still read the requests, or change the answer
        // that is returned afterwards.
        changed_.wait(lock, [this] { return !stalls_; });
        return answer_;
    });
}

void WatchedService::answer_with(std::optional<http::Response> answer)
{
    std::scoped_lock const lock(mutex_);
    answer_ = std::move(answer);
}

void WatchedService::stall(bool stalls)
{
    std::scoped_lock const lock(mutex_);
    stalls_ = stalls;
    changed_.notify_all();
}

std::vector<http::Incoming> WatchedService::requests() const
{
    std::scoped_lock const lock(mutex_);
    return requests_;
}

void WatchedService::await_request(std::string_view text)
{
    auto const holds_text = [&](auto const& request) { return as_text(request.body).find(text) != text.npos; };
    std::unique_lock lock(mutex_);
    // Looks through all recorded requests, so one that came before this call counts too.
    if (!changed_.wait_for(lock, 120s, [&] { return std::ranges::any_of(requests_, holds_text); }))
        throw std::runtime_error("no request came with " + std::string(text));
}

std::string WatchedService::page(std::string const& url)
{
    return std::string(as_text(must(http::NetworkClient().send({.url = url})).body));
}

} // namespace app
