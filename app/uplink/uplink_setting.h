#pragma once

#include "system/clock.h"
#include "system/environment.h"
#include "system/path.h"
#include "system/random.h"

#include <memory>

namespace http {
class Client;
}

namespace app {

/// The Live link's settings and dependencies. Clock and random source must be thread-safe, and outlive the link and its
/// recorders.
struct UplinkSetting {
    Environment environment;
    std::optional<Path> data_folder; ///< Where the feed's identity is kept.
    std::string profile_endpoint;    ///< The service profile's `live_endpoint`.
    std::shared_ptr<http::Client const> web;
    Clock const& clock = real_clock();
    Random& random = secure_random();
};

} // namespace app
