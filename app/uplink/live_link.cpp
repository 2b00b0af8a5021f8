#include "app/uplink/live_link.h"

#include "toolkit/application.h"
#include "toolkit/window.h"

#include <utility>

namespace app {

LiveLinkShared::Text LiveLinkShared::read(Text const& slot) const
{
    std::scoped_lock const lock(mutex_);
    return slot;
}

void LiveLinkShared::write(Text& slot, Text text)
{
    std::scoped_lock const lock(mutex_);
    if (std::exchange(slot, text) != text)
        toolkit::post(toolkit::request_frame);
}

void copy_live_link(LiveLinkShared const& link)
{
    if (auto const url = link.link_url())
        toolkit::write_clipboard(*url);
}

} // namespace app
