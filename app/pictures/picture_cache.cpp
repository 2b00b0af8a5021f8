/*
 * Downloads pictures on detached threads and keeps them by address and extent. A thread shares
 * nothing with the cache but the channel: it sends one Arrival, which begin_frame() takes in on
 * the caller's side. Each show call stamps its picture with the current frame number, and the next
 * begin_frame() cancels or evicts by that stamp. `downloads_` equals the number of entries whose
 * `download` is set, and those entries are never evicted.
 */
#include "app/pictures/picture_cache.h"

#include "app/pictures/picture_download.h"
#include "system/thread.h"
#include "system/trace.h"
#include "toolkit/window.h"
#include "toolkit/window_handle.h"

#include <algorithm>
#include <thread>

namespace app {

using namespace toolkit;
using picture_decoder::Extent;

namespace {

constexpr size_t most_downloads_at_once = 3;
/// Limits the pictures that are kept while out of view.
constexpr size_t most_spare_bytes = 32 << 20;
/// Added to the size of each picture's pixels, so that failed downloads count towards the limit as well.
constexpr size_t least_bytes_of_a_picture = 16 << 10;
/// How long the destructor waits for a cancelled download. Only one that is resolving a host name takes longer.
constexpr Duration longest_wait_for_cancelled = 50ms;

// The casts drop fractions, so rooms that differ by less than a pixel can share one cached
// picture.
Extent extent_of(Size room)
{
    return {static_cast<int>(room.w), static_cast<int>(room.h)};
}

} // namespace

PictureCache::PictureCache(std::shared_ptr<http::Client const> web) : web_(std::move(web))
{
    arrivals_.receiver.on_news([] { post([] { request_frame(); }); });
}

PictureCache::~PictureCache()
{
    // The handler goes first, so that arrivals during the wait below request no more frames. All
    // downloads are told to stop before the first wait, so they wind down together. The wait
    // starts afresh with each arrival and ends at the first one that fails to come in time.
    arrivals_.receiver.on_news({});
    for (auto& [key, picture] : pictures_)
        if (picture.download)
            picture.download->request_stop();
    while (downloads_ > 0 && arrivals_.receiver.receive_within(longest_wait_for_cancelled))
        --downloads_;
}

void PictureCache::begin_frame()
{
    next_change_.reset();
    redraw_.cancel();
    while (auto const arrival = arrivals_.receiver.try_receive())
        take_in(*arrival);
    // This must run before the number goes up: pictures shown in frame 7 carry a 7, and after the
    // increment they would all seem out of view.
    make_room();
    ++frame_number_;
}

Image PictureCache::show(std::string const& address, Size room, Instant now)
{
    auto* const picture = ask_for({address, extent_of(room)});
    return picture ? play(*picture, now) : Image();
}

Image PictureCache::show_still(std::string const& address, Size room)
{
    auto extent = extent_of(room);
    // The 1 becomes part of the key and is passed on to the download.
    extent.frames = 1;
    auto const* const picture = ask_for({address, extent});
    return picture && !picture->frames.empty() ? picture->frames.front().image : Image();
}

// Returns null if the picture is unknown and can't be started now. Otherwise the pointer holds
// until begin_frame() erases the entry, as a map doesn't move its elements.
PictureCache::Picture* PictureCache::ask_for(Key const& key)
{
    auto known = pictures_.find(key);
    if (known == pictures_.end()) {
        // Each download that ends requests a frame, and that frame asks for the missing pictures again.
        if (!web_ || downloads_ == most_downloads_at_once)
            return nullptr;
        known = pictures_.emplace(key, Picture{.download = start_download(key)}).first;
    }
    known->second.last_asked_in = frame_number_;
    return &known->second;
}

std::stop_source PictureCache::start_download(Key const& key)
{
    std::stop_source stop;
    ++downloads_;
    // The lambda copies all it needs and doesn't capture `this`, because the thread may outlive
    // the cache. Its one Arrival, sent on failure too, is what frees the slot.
    std::thread([web = web_, arrivals = arrivals_.sender, key, stop = stop.get_token()] {
        name_this_thread("linked-picture");
        (void)arrivals.send({key, download_picture(*web, key.first, key.second, stop)});
    }).detach();
    return stop;
}

void PictureCache::take_in(Arrival const& arrival)
{
    --downloads_;
    auto& arrived = pictures_.at(arrival.key);
    bool const was_cancelled = std::exchange(arrived.download, {})->stop_requested();
    // A cancelled picture is forgotten, so it can be downloaded again when it comes back into
    // view. One that failed by itself keeps its empty entry and isn't retried until that is
    // evicted.
    if (!arrival.reel && was_cancelled)
        return void(pictures_.erase(arrival.key));

    // At 16 KiB plus the address each, slightly fewer than 2048 failed downloads fill the 32 MiB.
    arrived.bytes = least_bytes_of_a_picture + arrival.key.first.size();
    if (!arrival.reel)
        return trace_line("could not show a linked picture: " + arrival.reel.error().text);
    Duration elapsed{};
    for (auto const& [pixels, shown_for] : *arrival.reel) {
        elapsed += shown_for;
        arrived.frames.push_back({picture(pixels), elapsed});
        arrived.bytes += pixels.rgba.size();
    }
}

/// Cancels downloads for pictures that are out of view, and evicts the pictures that were shown longest ago.
void PictureCache::make_room()
{
    std::vector<decltype(pictures_)::iterator> spare;
    size_t spare_bytes = 0;
    for (auto entry = pictures_.begin(); entry != pictures_.end(); ++entry) {
        auto& picture = entry->second;
        if (picture.last_asked_in == frame_number_)
            continue;
        if (picture.download) {
            picture.download->request_stop();
        } else {
            spare.push_back(entry);
            spare_bytes += picture.bytes;
        }
    }
    if (spare_bytes <= most_spare_bytes)
        return;

    // Sorts the latest first, so that pop_back() takes the oldest: stamps 9, 4 and 7 become 9, 7,
    // 4, and 4 is evicted first.
    std::ranges::sort(spare, std::greater(), [](auto entry) { return entry->second.last_asked_in; });
    for (; spare_bytes > most_spare_bytes; spare.pop_back()) {
        spare_bytes -= spare.back()->second.bytes;
        pictures_.erase(spare.back());
    }
}

Image PictureCache::play(Picture& picture, Instant now)
{
    if (picture.frames.size() < 2)
        return picture.frames.empty() ? Image() : picture.frames.front().image;

    picture.first_shown = picture.first_shown.value_or(now);
    Duration const played = (now - *picture.first_shown) % picture.frames.back().ends_after;
    auto const& frame = *std::ranges::upper_bound(picture.frames, played, {}, &Frame::ends_after);
    // Only the soonest change in the frame sets the timer; the redraw it causes works out the next
    // one.
    if (Duration const left = frame.ends_after - played; !next_change_ || left < *next_change_) {
        next_change_ = left;
        redraw_ = after(left, [window = WindowHandle(current_window())] { window.request_frame(); });
    }
    return frame.image;
}

} // namespace app
