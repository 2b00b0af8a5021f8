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
    std::string draft; ///< An unfinished line for this conversation, while the line is not in the composer.

    // Known once the channel is joined.
    std::optional<std::uint8_t> channel_slot;
    std::optional<std::uint32_t> own_member_id;
    std::optional<std::uint16_t> shard;

    std::vector<ChannelMember> members; ///< In the order in which they joined.
    bool roster_synced = false;
    Roster<ChannelMember> roster; ///< The drawn rows, updated by `refresh_rosters`.

    Transcript<TranscriptEntry> transcript;
    bool details_pending = false; ///< Someone in a join or leave entry may still lack a portrait or a clan tag.

    bool joined() const { return channel_slot.has_value(); }
    bool is_party() const { return key.is<ConversationKey::Party>(); }
    ChannelMember const* own_member() const { return find_member(members, own_member_id); }
    /// The people who read a line sent to this conversation.
    session::Audience audience() const { return {key.identity(), title}; }
    /// Adds portraits and clan tags that arrived late to the people in join and leave entries.
    void fill_in_details();
    /// Marks the channel as not joined. Transcript, members and draft stay.
    void detach();
};

} // namespace app
