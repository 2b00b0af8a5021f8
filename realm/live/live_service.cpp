/*
 * Serves feeds over HTTP: one POST registers a feed, another delivers its events, and a GET shows
 * its page. Registration stores nothing: the token is issued for the feed's id, and take_events
 * gets the id back from the token to choose the page. Requests share the pages, the interceptor
 * and the endpoint under one mutex. It isn't recursive, so a handler must not call endpoint()
 * while holding it.
 */
#include "realm/live/live_service.h"

#include "realm/premises.h"
#include "system/random.h"

#include <fmt/core.h>

namespace realm {
namespace {

constexpr std::string_view token_purpose = "live";
constexpr std::string_view bearer = "Bearer ";

http::Response response(int status, std::string content_type, std::string_view body)
{
    return {status, {{"Content-Type", std::move(content_type)}}, to_bytes(body)};
}

} // namespace

Result<std::unique_ptr<LiveService>> LiveService::open(Premises& premises)
{
    auto notary = TRY(Notary::open(premises.folder()));
    std::unique_ptr<LiveService> service(new LiveService(std::move(notary)));
    // The server may pass on requests before server_ and endpoint_ are set. Holding the mutex
    // makes them wait at the start of answer until both are.
    std::scoped_lock const lock(service->mutex_);
    service->server_ = TRY(premises.reopen("live", [&](std::uint16_t port) {
        return http::serve(port, std::nullopt, std::bind_front(&LiveService::answer, service.get()));
    }));
    service->endpoint_ = fmt::format("http://127.0.0.1:{}", service->server_->port());
    premises.profile().set(service_field::live_endpoint, service->endpoint_);
    return service;
}

std::string LiveService::endpoint() const
{
    std::scoped_lock const lock(mutex_);
    return endpoint_;
}

void LiveService::intercept(Interceptor interceptor)
{
    std::scoped_lock const lock(mutex_);
    interceptor_ = std::move(interceptor);
}

http::Response LiveService::answer(http::Incoming const& request)
{
    std::unique_lock lock(mutex_);
    // Copied so that it runs unlocked: a slow interceptor then doesn't hold up other requests, and
    // it may itself call endpoint() or intercept().
    auto const interceptor = interceptor_;
    lock.unlock();
    if (auto instead = interceptor ? interceptor(request) : std::nullopt)
        return *std::move(instead);

    if (request.method == "POST" && request.target == "/v1/feeds")
        return register_feed();
    if (request.method == "POST" && request.target == "/v1/events")
        return take_events(request);
    // For "/ab12?x", find gives 5, so the id is the 4 characters "ab12". Without a query, npos - 1
    // is still huge and substr stops at the end.
    if (request.method == "GET" && request.target.starts_with('/'))
        return show(request.target.substr(1, request.target.find('?') - 1));
    return {.status = 404};
}

http::Response LiveService::register_feed() const
{
    auto const id = to_hex(secure_random().bytes<8>());
    return response(201, "application/json",
                    fmt::format(R"({{"feed":{{"id":"{0}","token":"{1}","url":"{2}/{0}"}}}})", id,
                                notary_.issue(token_purpose, account_named(id)), endpoint()));
}

http::Response LiveService::take_events(http::Incoming const& request)
{
    auto const authorization = http::find_header(request.headers, "Authorization").value_or("");
    auto const feed = authorization.starts_with(bearer)
                          ? notary_.holder_of(token_purpose, as_bytes(authorization.substr(bearer.size())))
                          : std::nullopt;
    if (!feed)
        return {.status = 401};
    std::scoped_lock const lock(mutex_);
    if (auto const taken = pages_[feed->name].take_batch(as_text(request.body)); !taken)
        return response(400, "text/plain; charset=utf-8", taken.error().text);
    return response(200, "application/json", "{}");
}

http::Response LiveService::show(std::string const& feed_id)
{
    std::scoped_lock const lock(mutex_);
    // An unknown feed gets an empty page instead of a 404, so a browser can open the URL before
    // the first batch arrives.
    auto const page = pages_.find(feed_id);
    return response(200, "text/html; charset=utf-8", (page != pages_.end() ? page->second : FeedPage()).html());
}

} // namespace realm
