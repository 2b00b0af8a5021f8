#pragma once
#include <cstdint>

namespace session {

/// The client gives each `Connect` and `SignOut` the next epoch. Events carry the epoch of the last command that the
/// network thread has received, so the client can drop events of a sign-in after the user has signed out.
using Epoch = std::uint64_t;

} // namespace session
