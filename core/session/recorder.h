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

/// Hears what happens in one session, on its network thread and before the client does. This one ignores it all.
class LiveFeedRecorder {
public:
    /// A session that ends by an error says no more than this.
    virtual ~LiveFeedRecorder() = default;

    virtual void on_chat_event(sc2::Sc2ChatEvent const&) {}
    virtual void conversation_left(std::uint8_t /*slot*/) {}
    virtual void heartbeat() {}
    /// The present members of every open channel.
    virtual void apply_snapshot(std::span<sc2::Sc2ChatEvent const>) {}
    /// There is no need to wait for this conversation any longer.
    virtual void conversation_joined(sc2::ConversationKey const&) {}
    virtual void end_session() {}
    /// Nor for any other.
    virtual void settle_pending_conversations() {}
    virtual void on_scr_chat_message(scr::ScrChatMessage const&) {}
    virtual void on_scr_channel_snapshot(scr::ScrChannelSnapshot const&) {}
    virtual void on_wc3_activity(wc3::Wc3Activity const&) {}
    virtual void on_wc3_channel_members(wc3::Wc3ChannelRoster const&) {}
};

/// Makes a recorder for each session. This one makes those that ignore everything.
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
