#pragma once
#include <cstdint>

namespace session {

/// The number that the client gives each `Connect` and `SignOut`, counting up. A network thread stamps its events with
/// the last one it took up, so the client can drop what a sign-in still reports after the user has signed out.
using Epoch = std::uint64_t;

} // namespace session
