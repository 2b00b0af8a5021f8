#pragma once

namespace realm {

class Stage;

/// Adds the realm's residents and seats them in their channels. Among the friends are Kestrel, who is in General,
/// and Halcyon, who is offline; Brick is a stranger in General.
void bring_in_cast(Stage&);

} // namespace realm
