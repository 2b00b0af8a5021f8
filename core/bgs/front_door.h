#pragma once
#include "core/bgs/client.h"
#include "system/service_profile.h"

namespace bgs {

/// Connects to the front door that the profile names, and establishes the RPC connection.
CoreResult<BgsClient> open_front_door(ServiceProfile const&, ProductKind, Duration timeout, Clock const&, Random&);

} // namespace bgs
