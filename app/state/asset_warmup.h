#pragma once

#include "toolkit/element.h"

namespace app {

/// Has the fonts of the dialogs loaded while the chat first appears, so that the first popup opens without a hitch.
/// It happens once.
class AssetWarmup {
public:
    /// An invisible layer for a moment after the first call, and nothing from then on.
    toolkit::Element render();

private:
    bool pending_ = true;
    bool started_ = false;
    toolkit::Task timer_;
};

} // namespace app
