#pragma once

#include "core/capture/capture_store.h"
#include "toolkit/task.h"

namespace app::protocol_viewer {

/// Calls a function on the UI thread when the store has new records, but at most every 100 ms.
class CaptureWatch {
public:
    static constexpr Duration spacing = 100ms;

    CaptureWatch(inspect::CaptureStore&, std::function<void()> on_records);
    CaptureWatch(CaptureWatch const&) = delete;

private:
    void plan();
    void report();

    std::function<void()> const on_records_;
    /// The store's callback holds only a weak pointer to `bell_`, since it may run after the watch is destroyed.
    std::shared_ptr<CaptureWatch*> const bell_ = std::make_shared<CaptureWatch*>(this);
    Receiver<inspect::CaptureNews> news_;
    Instant rested_at_;
    toolkit::Task planned_;
};

} // namespace app::protocol_viewer
