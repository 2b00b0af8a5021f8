/*
 * Turns a link into a decoded picture in two steps, a bounded HTTP request and then a decode of
 * the body, where a failure of either step fails the whole download and one stop token serves
 * both.
 */
#include "app/pictures/picture_download.h"

#include "picture_decoder/decode_apart.h"

#include <fmt/core.h>

namespace app {
namespace {

// 8 << 20 is 8 · 1,048,576 = 8,388,608 bytes.
constexpr size_t most_bytes = 8 << 20;
constexpr Duration longest_download = 20s;
constexpr int most_redirects = 5;

Result<Bytes> fetch(http::Client const& web, std::string const& link, std::stop_token stop)
{
    auto response = web.send({.url = link,
                              .headers = {{"Accept", "image/png, image/jpeg, image/gif, image/webp"}},
                              .body_limit = most_bytes,
                              .timeout = longest_download,
                              .max_redirects = most_redirects,
                              .reach = http::Reach::PublicAddresses,
                              .stop = std::move(stop)});
    if (!response)
        return fail(Error(response.error()));
    if (!response->is_success())
        return fail(fmt::format("the server answered with status {}", response->status));
    // `body` is a member of the response, so without the move it would be copied.
    return std::move(response->body);
}

} // namespace

Result<picture_decoder::Reel> download_picture(http::Client const& web, std::string const& link,
                                               picture_decoder::Extent extent, std::stop_token stop)
{
    auto const file = TRY(fetch(web, link, stop));
    // The fetch was given a copy of the token, so it can still be moved here, at its last use.
    return picture_decoder::decode_apart(file, extent, std::move(stop));
}

} // namespace app
