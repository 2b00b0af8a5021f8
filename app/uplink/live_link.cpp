#include "app/uplink/live_link.h"

#include <utility>

namespace app {

LiveLinkShared::Text LiveLinkShared::read(Text const& slot) const
{
    std::scoped_lock const lock(mutex_);
    return slot;
}

void LiveLinkShared::write(Text& slot, Text text)
{
    std::unique_lock lock(mutex_);
    bool const differs = std::exchange(slot, text) != text;
    lock.unlock();
    if (differs)
        changed_();
}

} // namespace app
