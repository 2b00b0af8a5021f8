#pragma once

#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/chat/surroundings.h"
#include "core/games/sc2/native/stream.h"

#include <deque>

namespace sc2::chat {

/// The only locale that we ask the service for.
constexpr std::string_view locale = "enUS";

/// What all parts of a session share: the connection, the event queue, the clock and the random source.
struct Link {
    NativeClient client;
    Clock const& clock;
    Random& random;
    Environment environment;
    /// Events that the caller hasn't taken yet, oldest first.
    std::deque<Sc2ChatEvent> events;

    NativeProtocol const& protocol() const { return client.protocol(); }

    /// Sends an encoded request, or returns the encoder's error.
    CoreResult<> send(CoreResult<Bytes> request);

    void report(Sc2ChatEvent event) { events.push_back(std::move(event)); }

    std::uint32_t random_word();
};

} // namespace sc2::chat
