#pragma once
#include "core/wire/websocket.h"
#include "system/testing/seeded_random.h"
#include "system/testing/test_clock.h"

#include <deque>

namespace wire {

/// The far end of a connection, without a socket: it says what a test has lined up and keeps what it is told.
class ScriptedPeer {
public:
    static constexpr Duration timeout = 30s;

    /// Arrives in one read, if that has the room.
    void say(ByteView bytes) { lined_up_.push_back(to_bytes(bytes)); }
    void say_frame(frames::Opcode, ByteView payload);

    /// What it was told, cut into frames: their unmasked payloads.
    std::vector<Bytes> heard_payloads() const;

    /// The near end. The peer must outlive it.
    std::unique_ptr<net::Stream> stream();
    WebSocketStream websocket(Policy);

    Bytes heard;
    /// With nothing more to say it falls silent, or else closes.
    bool closes_at_the_end = false;
    /// Each read moves the clock on by this much.
    Duration time_per_read{};
    TestClock clock;

private:
    class NearEnd;

    std::deque<Bytes> lined_up_;
    SeededRandom random_;
};

} // namespace wire
