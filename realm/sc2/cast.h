#pragma once

namespace realm {

class Stage;

/// Adds all residents to their channels. Tests rely on Kestrel (a friend in General), Halcyon (an offline friend) and
/// Brick (a stranger in General).
void bring_in_cast(Stage&);

} // namespace realm
