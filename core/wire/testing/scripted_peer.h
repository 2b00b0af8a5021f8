#pragma once
#include "core/wire/websocket.h"
#include "system/testing/seeded_random.h"
#include "system/testing/test_clock.h"

#include <deque>

namespace wire {

/// A simulated peer without a socket. Sends the bytes that a test has queued, and records what it receives.
class ScriptedPeer {
public:
    static constexpr Duration timeout = 30s;

    /// Queues bytes for one read, if the reader's buffer has room.
    void say(ByteView bytes) { lined_up_.push_back(to_bytes(bytes)); }
    void say_frame(frames::Opcode, ByteView payload);

    /// The unmasked payload of each received frame.
    std::vector<Bytes> heard_payloads() const;

    /// The client's end of the connection. The peer must outlive it.
    std::unique_ptr<net::Stream> stream();
    WebSocketStream websocket(Policy);

    Bytes heard;
    /// What follows the last queued bytes: a close, or else silence.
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
