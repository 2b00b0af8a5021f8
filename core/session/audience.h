#pragma once
#include <string>

namespace session {

/// Those who read a line that is said in a channel or a party.
struct Audience {
    /// Tells them from all others, and outlasts the connection. Empty if nobody reads it.
    std::string key;
    /// What the user calls them.
    std::string name;
    /// Anybody may be among them.
    bool is_public = false;

    bool operator==(Audience const& other) const { return key == other.key; }
};

} // namespace session
