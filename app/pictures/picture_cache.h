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

/// Pictures from the web, by their address. Each is fetched once, on a thread of its own, when it first comes into
/// view, and is kept for a while after it has left it.
class PictureCache {
public:
    /// Without a client nothing is fetched.
    explicit PictureCache(std::shared_ptr<http::Client const> web);
    /// Cancels the downloads, and leaves behind one that is slow to notice.
    ~PictureCache();

    /// Takes in what has arrived, and cancels the downloads of what the last frame didn't ask for.
    void begin_frame();

    // What to draw in this frame, no larger than `room`: nothing while it is on its way, or if the address led to no
    // picture. The window is redrawn when that changes.

    toolkit::Image show(std::string const& address, toolkit::Size room, Instant now);
    /// Of an animation, the first frame.
    toolkit::Image show_still(std::string const& address, toolkit::Size room);

private:
    using Key = std::pair<std::string, picture_decoder::Extent>;

    struct Arrival {
        Key key;
        Result<picture_decoder::Reel> reel;
    };

    struct Frame {
        toolkit::Image image;
        Duration ends_after; ///< Counted from the start of the first.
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
    std::map<Key, Picture> pictures_; ///< From the start of their download.
    Channel<Arrival> arrivals_ = Channel<Arrival>::unbounded();
    std::size_t downloads_ = 0;
    std::uint64_t frame_number_ = 0;
    std::optional<Duration> next_change_; ///< Of the animations shown in this frame.
    toolkit::Task redraw_;
};

} // namespace app
