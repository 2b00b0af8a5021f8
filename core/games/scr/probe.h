#pragma once
#include "core/classic/handoff.h"
#include "system/clock.h"
#include "system/random.h"

namespace scr {

/// A diagnostic for an edge that refuses the upgrade: asks for it in seven slightly different ways, a connection each,
/// and reports the answers, or why there was none, a line each.
std::string probe_classic_edge(classic::ClassicHandoff const&, ServiceProfile const&, Duration timeout, Random&);

} // namespace scr
