#pragma once

#include "system/clock.h"
#include "system/environment.h"
#include "system/path.h"

class Random;
class ServiceProfile;

namespace sc2::chat {

/// The external dependencies of a chat session. The clock and the random source must outlive the session.
struct Surroundings {
    Clock const& clock;
    Random& random;
    /// Holds the diagnostic switches.
    Environment environment;
    /// Contains the depot's host names and its trusted roots.
    ServiceProfile const& profile;
    /// The folder that holds the portrait table.
    Path resources;
};

} // namespace sc2::chat
