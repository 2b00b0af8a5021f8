#pragma once
#include "core/classic/channel.h"
#include "core/wire/testing/scripted_peer.h"
#include "system/testing/results.h"

namespace classic {

/// A classic edge that sends the frames queued by a test, unscrambled.
struct ScriptedEdge : wire::ScriptedPeer {
    ClassicChannel channel_for(ClassicGame const& game) { return {websocket(wire::Policy::ClassicEdge), game}; }

    void send(ClassicHeader const& header, ByteView body = {})
    {
        say_frame(wire::frames::Opcode::Binary, must(ClassicFrame::encode(header, body)));
    }

    void notify(Method method, ByteView body = {}) { send({.method = method, .token = 77}, body); }

    void reply(Method method, std::uint32_t token, ByteView body = {}, std::uint64_t status = 0)
    {
        send({.method = method, .token = token, .status = status, .is_response = true}, body);
    }

    std::vector<ClassicFrame> heard_frames() const
    {
        std::vector<ClassicFrame> frames;
        for (auto const& payload : heard_payloads())
            frames.push_back(must(ClassicFrame::decode(payload)));
        return frames;
    }
};

} // namespace classic
