#pragma once
#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/conversation_key.h"
#include "core/games/scr/records.h"
#include "core/games/wc3/records.h"
#include "product/product.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

namespace session {

/// Receives the events of one session, on its network thread and before the client. The base class ignores all events.
class LiveFeedRecorder {
public:
    /// If a StarCraft II session loses its connection, `end_session` is not called.
    virtual ~LiveFeedRecorder() = default;

    virtual void on_chat_event(sc2::Sc2ChatEvent const&) {}
    virtual void conversation_left(std::uint8_t /*slot*/) {}
    virtual void heartbeat() {}
    /// The current members of every open channel.
    virtual void apply_snapshot(std::span<sc2::Sc2ChatEvent const>) {}
    /// Despite the name, called when a join has failed. The recorder need not wait for this conversation.
    virtual void conversation_joined(sc2::ConversationKey const&) {}
    virtual void end_session() {}
    /// Called when the recorder need not wait for any more conversations.
    virtual void settle_pending_conversations() {}
    virtual void on_scr_chat_message(scr::ScrChatMessage const&) {}
    virtual void on_scr_channel_snapshot(scr::ScrChannelSnapshot const&) {}
    virtual void on_wc3_activity(wc3::Wc3Activity const&) {}
    virtual void on_wc3_channel_members(wc3::Wc3ChannelRoster const&) {}
};

/// Creates a recorder for each session. The base class creates recorders that ignore all events.
class LiveFeedRecorderFactory {
public:
    virtual ~LiveFeedRecorderFactory() = default;

    virtual std::unique_ptr<LiveFeedRecorder> sc2_recorder(std::span<sc2::ConversationKey const> /*rejoined*/)
    {
        return std::make_unique<LiveFeedRecorder>();
    }

    virtual std::unique_ptr<LiveFeedRecorder> recorder_for(ProductKind, std::optional<std::string> /*account_name*/)
    {
        return std::make_unique<LiveFeedRecorder>();
    }
};

} // namespace session
