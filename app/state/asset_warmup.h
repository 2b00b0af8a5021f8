#pragma once

#include "toolkit/element.h"

namespace app {

/// Loads the fonts of the dialogs while the chat first appears, so that the first popup opens without a delay.
class AssetWarmup {
public:
    /// Returns an invisible layer that uses the fonts. Soon after the first call, only returns an empty element.
    toolkit::Element render();

private:
    bool pending_ = true;
    bool started_ = false;
    toolkit::Task timer_;
};

} // namespace app
