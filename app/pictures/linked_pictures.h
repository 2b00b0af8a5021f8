#pragma once

#include "system/clock.h"
#include "toolkit/image.h"
#include "toolkit/task.h"

#include <list>
#include <map>

namespace http {
class Client;
}

namespace app {

/// The pictures that the open conversation links to. Each is fetched once, on a thread of its own, when it first comes
/// into view.
class LinkedPictures {
public:
    /// Without a client nothing is fetched.
    explicit LinkedPictures(std::shared_ptr<http::Client const> web);
    /// Cancels the downloads and waits for them.
    ~LinkedPictures();

    /// Takes in what has arrived, and lets go of what is not needed any more: with no conversation open, of everything.
    void begin_frame(bool conversation_open);

    /// What to draw for the link in this frame: nothing while it is on its way, or if it led to no picture. The window
    /// is redrawn when that changes.
    toolkit::Image show(std::string const& link, Instant now);

private:
    struct Download;

    struct Frame {
        toolkit::Image image;
        Duration ends_after; ///< Counted from the start of the first.
    };

    struct Picture {
        std::vector<Frame> frames;
        std::size_t bytes = 0;
        std::optional<Instant> first_shown;
        bool in_view = true;
    };

    void take_in(Download&);
    void make_room();
    toolkit::Image play(Picture&, Instant now);

    std::shared_ptr<http::Client const> web_;
    std::map<std::string, Picture> pictures_; ///< By link, from the start of their download.
    std::list<Download> downloads_;
    std::optional<Duration> next_change_; ///< Of the animations shown in this frame.
    toolkit::Task redraw_;
};

} // namespace app
