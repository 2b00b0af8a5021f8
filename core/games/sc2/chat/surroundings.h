#pragma once

#include "system/clock.h"
#include "system/environment.h"
#include "system/path.h"

class Random;
class ServiceProfile;

namespace sc2::chat {

/// What a chat session takes from outside. The clock and the random source outlive the session.
struct Surroundings {
    Clock const& clock;
    Random& random;
    /// Holds the diagnostic switches.
    Environment environment;
    /// Names the depot and whom to trust there.
    ServiceProfile const& profile;
    /// The folder that holds the portrait table.
    Path resources;
};

} // namespace sc2::chat
