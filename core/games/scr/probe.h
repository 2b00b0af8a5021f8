#pragma once
#include "core/classic/handoff.h"
#include "system/clock.h"
#include "system/random.h"

namespace scr {

/// A diagnostic for a classic edge that rejects the upgrade. Tries seven variants of the request, each on its own
/// connection, and reports each response or error on one line.
std::string probe_classic_edge(classic::ClassicHandoff const&, ServiceProfile const&, Duration timeout, Random&);

} // namespace scr
