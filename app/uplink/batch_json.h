#pragma once

#include "app/uplink/events.h"

#include <span>

namespace app {

/// The body of a request to "/v1/events": compact, its keys in a fixed order, and what is absent left out.
std::string batch_json(SessionHeader const&, std::span<StampedLiveFeedEvent const>);

} // namespace app
