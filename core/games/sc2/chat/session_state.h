#pragma once

#include "core/games/sc2/chat/blocks.h"
#include "core/games/sc2/chat/channels.h"
#include "core/games/sc2/chat/chat_probe.h"
#include "core/games/sc2/chat/clubs.h"
#include "core/games/sc2/chat/lines.h"
#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/chat/party.h"
#include "core/games/sc2/chat/people.h"
#include "core/games/sc2/chat/whispers.h"

namespace sc2::chat {

/// The parts of a session. They hold references to each other, so a `SessionState` can't be moved.
struct SessionState {
    SessionState(Link shared, PortraitTable portraits) : link(std::move(shared)), people(link, std::move(portraits)) {}
    SessionState(SessionState const&) = delete;

    Link link;
    People people;
    Channels channels{link, people};
    Party party{link, people};
    Lines lines{link, channels, party};
    Whispers whispers{link, people, channels};
    Clubs clubs{link};
    Blocks blocks;
    ChatProbe probe{link};

    /// The snapshot that the pump reported last. An equal one isn't reported again.
    FriendsSnapshot last_friends_snapshot;
    /// Number of records that may have changed a roster since rosters were last updated.
    std::size_t records_put_off = 0;
    Instant last_record_at;
    /// Counts down with each lobby frame.
    std::uint32_t lobby_sequence = link.random_word();
};

} // namespace sc2::chat
