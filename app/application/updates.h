#pragma once

#include "app/state/update_engine.h"
#include "system/environment.h"

namespace app {

/// Returns a function that starts the update engine, or null without a valid update feed and public key.
std::function<UpdateEngine()> update_engine_starter(Environment const&);

} // namespace app
