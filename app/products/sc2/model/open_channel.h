#pragma once

#include "app/chat/tabs.h"
#include "app/chat/transcript.h"
#include "app/products/sc2/model/roster_model.h"
#include "app/products/sc2/model/transcript_entry.h"
#include "core/games/sc2/conversation_key.h"
#include "core/session/audience.h"

namespace app {

using sc2::ConversationKey;

/// One open StarCraft II conversation.
struct OpenChannel {
    explicit OpenChannel(ConversationKey);

    TabId tab_id = 0;
    ConversationKey key;
    std::string title;
    bool unread = false;
    std::string draft; ///< What the composer held when the user left the tab.

    // What the join told.
    std::optional<std::uint8_t> channel_slot;
    std::optional<std::uint32_t> own_member_id;
    std::optional<std::uint16_t> shard;

    std::vector<ChannelMember> members; ///< In the order of their joining.
    bool roster_synced = false;
    Roster<ChannelMember> roster; ///< `refresh_rosters` keeps it in step with members, relations and filter.

    Transcript<TranscriptEntry> transcript;
    bool details_pending = false; ///< Some who came or went may still lack a portrait or a clan tag.

    bool joined() const { return channel_slot.has_value(); }
    bool is_party() const { return key.is<ConversationKey::Party>(); }
    ChannelMember const* own_member() const { return find_member(members, own_member_id); }
    /// For whom a line is that is said here.
    session::Audience audience() const { return {key.identity(), title}; }
    /// Gives those who came or went the portraits and clan tags that `members` has got since.
    void fill_in_details();
    /// Forgets the join. Transcript, members and draft stay.
    void detach();
};

} // namespace app
