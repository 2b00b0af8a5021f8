#pragma once

#include "app/state/update_engine.h"
#include "system/environment.h"

namespace app {

/// What starts the real update engine. Empty unless the service profile names a key and there is a feed.
std::function<UpdateEngine()> update_engine_starter(Environment const&);

} // namespace app
