#pragma once

#include "picture_decoder/reel.h"
#include "system/channel.h"
#include "toolkit/task.h"

#include <map>
#include <stop_token>

namespace http {
class Client;
}

namespace app {

/// Caches pictures from the web by their address. A picture is downloaded on a thread of its own when it first comes
/// into view, and is kept for a while after it has left the view.
class PictureCache {
public:
    /// Without `web`, nothing is downloaded.
    explicit PictureCache(std::shared_ptr<http::Client const> web);
    /// Cancels the downloads. Doesn't wait for one that is slow to end.
    ~PictureCache();

    /// Stores finished downloads, and cancels downloads of pictures that the last frame didn't show.
    void begin_frame();

    // These functions return the image for this frame, no larger than `room`. The image is empty during the download
    // and if the download failed. The window is redrawn when the image changes.

    toolkit::Image show(std::string const& address, toolkit::Size room, Instant now);
    /// Returns only the first frame of an animation.
    toolkit::Image show_still(std::string const& address, toolkit::Size room);

private:
    using Key = std::pair<std::string, picture_decoder::Extent>;

    struct Arrival {
        Key key;
        Result<picture_decoder::Reel> reel;
    };

    struct Frame {
        toolkit::Image image;
        Duration ends_after; ///< Counted from the start of the first frame.
    };

    struct Picture {
        std::vector<Frame> frames;
        std::size_t bytes = 0;
        std::optional<std::stop_source> download;
        std::optional<Instant> first_shown;
        std::uint64_t last_asked_in = 0;
    };

    Picture* ask_for(Key const&);
    std::stop_source start_download(Key const&);
    void take_in(Arrival const&);
    void make_room();
    toolkit::Image play(Picture&, Instant now);

    std::shared_ptr<http::Client const> web_;
    std::map<Key, Picture> pictures_; ///< Includes pictures that are still being downloaded.
    Channel<Arrival> arrivals_ = Channel<Arrival>::unbounded();
    std::size_t downloads_ = 0;
    std::uint64_t frame_number_ = 0;
    std::optional<Duration> next_change_; ///< Time until an animation in view needs its next frame.
    toolkit::Task redraw_;
};

} // namespace app
