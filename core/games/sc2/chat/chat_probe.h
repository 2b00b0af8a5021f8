#pragma once

#include "core/error.h"
#include "core/games/sc2/chat/events.h"
#include "system/clock.h"

#include <set>

namespace sc2::chat {

struct Link;

/// A diagnostic that explores the chat service: sends an empty request for each command id in `OMBRIVANTEL_CHAT_PROBE`,
/// and prints which kinds of records arrive for the first time afterwards.
class ChatProbe {
public:
    explicit ChatProbe(Link& link) : link_(link) {}

    /// Reads the environment variable and starts the delay before the first request.
    void start();

    CoreResult<> send_if_due();
    void note_route(InboundRoute);

private:
    Link& link_;
    std::vector<std::uint8_t> candidates_;
    std::size_t sent_count_ = 0;
    Instant next_probe_at_;
    std::set<InboundRoute> seen_routes_;
};

} // namespace sc2::chat
