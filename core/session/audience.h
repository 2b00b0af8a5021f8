#pragma once
#include <string>

namespace session {

/// The people who read a line sent to a channel or a party.
struct Audience {
    /// Identifies the audience, even across reconnects. Empty if nobody reads the line.
    std::string key;
    /// The name shown to the user.
    std::string name;

    bool operator==(Audience const& other) const { return key == other.key; }
};

} // namespace session
