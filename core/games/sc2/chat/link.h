#pragma once

#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/chat/surroundings.h"
#include "core/games/sc2/native/stream.h"

#include <deque>

namespace sc2::chat {

/// The only locale that we ask the service for.
constexpr std::string_view locale = "enUS";

/// What all pieces of a session share: the way to the service, the way to the user, time and chance.
struct Link {
    NativeClient client;
    Clock const& clock;
    Random& random;
    Environment environment;
    /// Made and not yet handed out, the oldest first.
    std::deque<Sc2ChatEvent> events;

    NativeProtocol const& protocol() const { return client.protocol(); }

    /// Writes what an encoder gave, or passes its error on.
    CoreResult<> send(CoreResult<Bytes> request);

    void report(Sc2ChatEvent event) { events.push_back(std::move(event)); }

    std::uint32_t random_word();
};

} // namespace sc2::chat
