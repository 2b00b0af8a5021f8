#pragma once
#include <cstdint>

namespace session {

/// How far a connection has come.
enum class ConnectionStage : std::uint8_t {
    Offline,
    Web,    ///< Signing in.
    Game,   ///< Finding the game's service.
    Native, ///< Connecting to the game's service.
    Chat,   ///< Joining chat.
    Done,
};

} // namespace session
