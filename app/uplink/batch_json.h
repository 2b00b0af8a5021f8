#pragma once

#include "app/uplink/events.h"

#include <span>

namespace app {

/// The body of a request to "/v1/events": compact JSON with keys in a fixed order and without absent values.
std::string batch_json(SessionHeader const&, std::span<StampedLiveFeedEvent const>);

} // namespace app
