#pragma once

#include "updater/error.h"

namespace update_agent {

/// Carries the service profile of one version's `resources` into the next one's. The release's values hold, but for
/// those that were changed in the installed file and those that the release leaves empty.
updater::UpdateResult<> keep_service_profile(Path const& former_resources, Path const& new_resources);

} // namespace update_agent
