#pragma once

#include "updater/error.h"

namespace update_agent {

/// Carries the service profile of an installed version over into the `resources` of a new one. Values of the new
/// release apply, except for values that were edited in the installed profile and values that the new release leaves
/// empty.
updater::UpdateResult<> keep_service_profile(Path const& former_resources, Path const& new_resources);

} // namespace update_agent
