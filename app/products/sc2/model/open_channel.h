#pragma once

#include "app/products/sc2/model/roster_model.h"
#include "app/products/sc2/model/transcript_entry.h"
#include "core/games/sc2/conversation_key.h"
#include "toolkit/scroll.h"
#include "ui/foundation/text_selection.h"

namespace app {

using sc2::ConversationKey;

/// Never used twice.
using TabId = std::uint64_t;
/// Stays with a transcript entry when older ones are dropped.
using EntryNumber = std::uint64_t;

/// One open StarCraft II conversation.
struct OpenChannel {
    OpenChannel(ConversationKey, TabId);

    TabId tab_id;
    ConversationKey key;
    std::string title;
    bool unread = false;
    std::string draft; ///< What the composer held when the tab was last selected.

    // What the join told.
    std::optional<std::uint8_t> channel_slot;
    std::optional<std::uint32_t> own_member_id;
    std::optional<std::uint16_t> shard;

    std::vector<ChannelMember> members; ///< In the order of their joining.
    bool roster_synced = false;
    std::string filter_text;
    /// The member list as it is drawn. `refresh_rosters` keeps it in step with members, relations and filter.
    std::vector<RosterListItem> roster;
    std::optional<std::uint32_t> roster_selection; ///< A member id.

    std::vector<TranscriptEntry> transcript;
    EntryNumber dropped_entries = 0; ///< Hence the number of the first entry.
    bool details_pending = false;    ///< Some who came or went may still lack a portrait or a clan tag.
    toolkit::Scroll scroll = toolkit::new_scroll();
    std::shared_ptr<ui::TranscriptSelection> selection = std::make_shared<ui::TranscriptSelection>();

    bool joined() const { return channel_slot.has_value(); }
    bool is_party() const { return key.is<ConversationKey::Party>(); }
    ChannelMember const* own_member() const { return find_member(members, own_member_id); }
    /// Null for one that has been dropped.
    TranscriptEntry* entry(EntryNumber);

    /// Makes room first if the transcript is full.
    EntryNumber append(TranscriptEntry);
    /// Gives those who came or went the portraits and clan tags that `members` has got since.
    void fill_in_details();
    /// Forgets the join. Transcript, members and draft stay.
    void detach();
};

} // namespace app
