#pragma once
#include "core/bgs/client.h"
#include "core/wire/testing/scripted_peer.h"
#include "system/testing/results.h"

namespace bgs {

/// A front door that sends the messages queued by a test, and a client connected to it.
struct ScriptedServer {
    wire::ScriptedPeer peer;
    BgsClient client{peer.websocket(wire::Policy::FrontDoor), ProductKind::StarCraft2};

    /// Establishes the connection, then clears the bytes received for that.
    void establish()
    {
        respond(0);
        must(client.connect_and_bind());
        peer.heard.clear();
    }

    void say(Header const& header, ByteView body = {})
    {
        peer.say_frame(wire::frames::Opcode::Binary, must(frame_message(header, body)));
    }

    void respond(std::uint32_t token, ByteView body = {}) { say(Header::response(token), body); }
    void notify(Method method, ByteView body = {}) { say(Header::request(method, 9), body); }
};

} // namespace bgs
