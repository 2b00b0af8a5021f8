/*
 * Carries the store's notification over to the UI thread, waits out the rest of the spacing, then
 * takes the notification and calls the callback.
 */
#include "app/protocol_viewer/capture_watch.h"

#include "toolkit/application.h"

namespace app::protocol_viewer {

CaptureWatch::CaptureWatch(inspect::CaptureStore& store, std::function<void()> on_records)
    : on_records_(std::move(on_records)), news_(store.watch())
{
    news_.on_news([weak_bell = std::weak_ptr(bell_)] {
        toolkit::post([weak_bell] {
            if (auto const bell = weak_bell.lock())
                (*bell)->plan();
        });
    });
}

void CaptureWatch::plan()
{
    // If the last report ran 30 ms ago, this waits 70 ms; after a longer quiet time the wait is
    // zero.
    planned_ = toolkit::after(std::max(rested_at_ - toolkit::now(), Duration()), [this] { report(); });
}

// The store doesn't notify again until `try_receive` has taken the notification.
void CaptureWatch::report()
{
    rested_at_ = toolkit::now() + spacing;
    if (news_.try_receive())
        on_records_();
}

} // namespace app::protocol_viewer
