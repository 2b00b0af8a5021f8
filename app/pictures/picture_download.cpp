#include "app/pictures/picture_download.h"

#include "ui/products/social/conversation.h"

#include <fmt/core.h>

#include <cmath>

namespace app {

using namespace toolkit;

namespace {

constexpr size_t most_bytes = 8 << 20;
constexpr Duration longest_download = 20s;
constexpr int most_redirects = 5;

constexpr size_t most_frame_pixels = 4096 * 4096;
// Over all frames: the one bounds the time that decoding takes, the other the memory that the picture keeps.
constexpr size_t most_decoded_pixels = 4 * most_frame_pixels;
constexpr size_t most_kept_pixels = 8'000'000;
constexpr size_t most_frames = 500;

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
    return std::move(response->body);
}

Result<Pixels> shrunk_to_fit(Pixels const& pixels)
{
    auto const room = ui::social::largest_picture;
    float const scale = std::min(room.w / static_cast<float>(pixels.width), room.h / static_cast<float>(pixels.height));
    if (scale >= 1)
        return pixels;
    auto const scaled = [scale](int length) {
        return std::max(1, static_cast<int>(std::lround(static_cast<float>(length) * scale)));
    };
    return resample(pixels, scaled(pixels.width), scaled(pixels.height));
}

size_t area_of(Pixels const& pixels)
{
    return static_cast<size_t>(pixels.width) * static_cast<size_t>(pixels.height);
}

} // namespace

Result<std::vector<PictureFrame>> download_picture(http::Client const& web, std::string const& link,
                                                   std::stop_token stop)
{
    auto const file = TRY(fetch(web, link, stop));

    std::vector<PictureFrame> frames;
    TRY(decode_frames(file, most_frame_pixels, [&](PictureFrame const& frame) -> Result<bool> {
        auto shrunk = TRY(shrunk_to_fit(frame.pixels));
        auto const room_for =
            std::min({most_frames, most_decoded_pixels / area_of(frame.pixels), most_kept_pixels / area_of(shrunk)});
        frames.push_back({std::move(shrunk), frame.shown_for});
        return frames.size() < room_for && !stop.stop_requested();
    }));
    return frames;
}

} // namespace app
