/*
 * Fetches linked pictures in the background and plays them frame by frame. show() starts a
 * download for an unknown link, and a later begin_frame() takes in the result, so begin_frame()
 * has to come before the show() calls of each frame. Both share `in_view`: show() sets it, and the
 * next begin_frame() reads and clears it to find what may be evicted.
 */
#include "app/pictures/linked_pictures.h"

#include "app/pictures/picture_download.h"
#include "system/thread.h"
#include "system/trace.h"
#include "toolkit/window.h"
#include "toolkit/window_handle.h"

#include <algorithm>
#include <future>
#include <thread>

namespace app {

using namespace toolkit;

namespace {

constexpr size_t most_downloads_at_once = 3;
/// Of the pictures that were scrolled out of view.
constexpr size_t most_spare_bytes = 64 << 20;

} // namespace

// The thread captures `this`, so a Download must keep its address, which std::list grants.
// `thread` is declared last so that the other members exist before it starts and until it has been
// joined.
struct LinkedPictures::Download {
    Download(http::Client const& web, std::string wanted)
        : link(std::move(wanted)), thread([this, &web](std::stop_token stop) {
              name_this_thread("linked-picture");
              promise.set_value(download_picture(web, link, std::move(stop)));
              post(request_frame);
          })
    {}

    bool has_ended() const { return frames.wait_for(0s) == std::future_status::ready; }
    bool was_cancelled() const { return thread.get_stop_token().stop_requested(); }

    std::string const link;
    std::promise<Result<std::vector<PictureFrame>>> promise;
    std::future<Result<std::vector<PictureFrame>>> frames = promise.get_future();
    std::jthread thread;
};

LinkedPictures::LinkedPictures(std::shared_ptr<http::Client const> web) : web_(std::move(web)) {}

LinkedPictures::~LinkedPictures() = default;

void LinkedPictures::begin_frame(bool conversation_open)
{
    next_change_.reset();
    redraw_.cancel();
    if (!conversation_open) {
        // This also drops the entries of running downloads. Their results are skipped below,
        // because take_in() would create the entries anew.
        pictures_.clear();
        for (auto& download : downloads_)
            download.thread.request_stop();
    }
    make_room();

    // Even a cancelled download stays until it has ended, so that this thread never waits for one.
    for (auto download = downloads_.begin(); download != downloads_.end();) {
        bool const ended = download->has_ended();
        if (ended && !download->was_cancelled())
            take_in(*download);
        download = ended ? downloads_.erase(download) : std::next(download);
    }
}

Image LinkedPictures::show(std::string const& link, Instant now)
{
    if (auto const known = pictures_.find(link); known != pictures_.end()) {
        known->second.in_view = true;
        return play(known->second, now);
    }
    // One that has to wait is asked for again by the frame that follows the end of another.
    if (web_ && downloads_.size() < most_downloads_at_once) {
        // The empty entry keeps the next frame from starting a second download. It stays if the
        // download fails, so the link isn't tried again while the conversation is open.
        pictures_.try_emplace(link);
        downloads_.emplace_back(*web_, link);
    }
    return {};
}

void LinkedPictures::take_in(Download& download)
{
    auto const frames = download.frames.get();
    if (!frames)
        return trace_line("could not show a linked picture: " + frames.error().text);

    auto& arrived = pictures_[download.link];
    Duration elapsed{};
    for (auto const& [pixels, shown_for] : *frames) {
        elapsed += shown_for;
        arrived.frames.push_back({picture(pixels), elapsed});
        arrived.bytes += pixels.rgba.size();
    }
}

void LinkedPictures::make_room()
{
    size_t spare_bytes = 0;
    for (auto entry = pictures_.begin(); entry != pictures_.end();) {
        auto& picture = entry->second;
        // Spare pictures are kept in the order of their links, not by age: of 40, 30 and 20 MiB,
        // the second goes because 70 exceeds 64, and the third stays at 60. Entries without pixels
        // count as 0 and always fit.
        size_t const bytes = std::exchange(picture.in_view, false) ? 0 : picture.bytes;
        bool const fits = spare_bytes + bytes <= most_spare_bytes;
        spare_bytes += fits ? bytes : 0;
        entry = fits ? std::next(entry) : pictures_.erase(entry);
    }
}

Image LinkedPictures::play(Picture& picture, Instant now)
{
    if (picture.frames.size() < 2)
        return picture.frames.empty() ? Image() : picture.frames.front().image;

    picture.first_shown = picture.first_shown.value_or(now);
    Duration const played = (now - *picture.first_shown) % picture.frames.back().ends_after;
    // With ends at 50 and 250 ms, a time of 310 ms gives `played` = 60, hence the second frame
    // with 190 ms left.
    auto const& frame = *std::ranges::upper_bound(picture.frames, played, {}, &Frame::ends_after);
    if (Duration const left = frame.ends_after - played; !next_change_ || left < *next_change_) {
        next_change_ = left;
        redraw_ = after(left, [window = WindowHandle(current_window())] { window.request_frame(); });
    }
    return frame.image;
}

} // namespace app
