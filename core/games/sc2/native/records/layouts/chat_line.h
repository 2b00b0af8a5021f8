/*
 * Reads chat lines, received whispers and the echoes of sent whispers. Both kinds of whisper fill
 * the same `ChatWhisper` and share `whisper_peer`, but in opposite orders: a received one has the
 * peer before the body, an echo has the body first.
 */
#pragma once
#include "core/games/sc2/native/records/chat.h"
#include "core/games/sc2/native/records/layouts/shared.h"

namespace sc2::layout {

/// Chat lines are the most frequent record, so all calls in this function are inlined.
[[gnu::flatten]] void message_recv(auto& wire, ChatMessage& message)
{
    // The protocol supplies these members directly, whereas the whispers below refer to theirs by
    // name within the record's type.
    auto const& members = wire.protocol().chat_line();
    wire.member("message", members.message, Unused{});
    wire.member("member_handle", members.member_handle, Labelled{message.member_handle, "chat member handle"});
    // The body lies between two schema members, so the statements can't be regrouped by kind.
    wire.field("m_body", message.body, chat_line_text);
    wire.member("channel_index", members.channel_index, Labelled{message.channel_index, "chat channel index"});
    wire.describe("ChatMessage", "4 fields");
}

void whisper_peer(auto& wire, ToonFullName& peer)
{
    auto const scope = wire.enter("peer");
    toon_full_name(wire, peer);
    wire.describe("ToonFullName", "4 fields");
}

void whisper_recv(auto& wire, ChatWhisper& whisper)
{
    wire.unused_member("whisper", wire.record_type(), "Whisper");
    whisper_peer(wire, whisper.peer);
    wire.field("body", whisper.body, chat_line_text);
    wire.describe("WhisperRecv", "3 fields");
}

void whisper_echo_recv(auto& wire, ChatWhisperEcho& echo)
{
    // The body doesn't start the echo: 18 bits that aren't kept come before it.
    wire.skip({18});
    wire.field("body", echo.whisper.body, chat_line_text);
    wire.unused_member("whisper_echo", wire.record_type(), "WhisperEcho");
    whisper_peer(wire, echo.whisper.peer);
    wire.describe("WhisperEcho", "3 fields");
}

} // namespace sc2::layout
