#include "core/wire/testing/scripted_peer.h"

#include "system/testing/results.h"

#include <algorithm>

namespace wire {

class ScriptedPeer::NearEnd final : public net::Stream {
public:
    explicit NearEnd(ScriptedPeer& peer) : peer_(peer) {}

    Result<std::size_t> read(std::span<std::uint8_t> into, Duration, net::Waker const*) override
    {
        if (peer_.lined_up_.empty())
            return peer_.closes_at_the_end ? fail(Error::Kind::Closed, "closed")
                                           : fail(Error::Kind::TimedOut, "timed out");
        peer_.clock.advance(peer_.time_per_read);
        auto& next = peer_.lined_up_.front();
        auto const count = std::min(into.size(), next.size());
        std::copy_n(next.begin(), count, into.begin());
        next.erase(next.begin(), next.begin() + count);
        if (next.empty())
            peer_.lined_up_.pop_front();
        return count;
    }

    Result<> write(ByteView bytes, Duration) override
    {
        append(peer_.heard, bytes);
        return {};
    }

    net::ShutdownHandle shutdown_handle() const override { return {}; }
    net::Address peer() const override { return net::Address::loopback(0); }

private:
    ScriptedPeer& peer_;
};

void ScriptedPeer::say_frame(frames::Opcode opcode, ByteView payload)
{
    must(frames::encode_frame(lined_up_.emplace_back(), payload, opcode, std::nullopt));
}

std::vector<Bytes> ScriptedPeer::heard_payloads() const
{
    std::vector<Bytes> payloads;
    FrameBuffer buffer(heard);
    while (auto const frame = must(buffer.take_frame()))
        payloads.push_back(to_bytes(frame->payload));
    return payloads;
}

std::unique_ptr<net::Stream> ScriptedPeer::stream()
{
    return std::make_unique<NearEnd>(*this);
}

WebSocketStream ScriptedPeer::websocket(Policy policy)
{
    return WebSocketStream({stream()}, policy, timeout, clock, random_);
}

} // namespace wire
