#pragma once

#include "app/chat/inputs.h"
#include "app/products/sc2/composer/composer_state.h"
#include "app/products/sc2/model/channel_directory.h"
#include "app/products/sc2/model/open_channel.h"
#include "app/products/sc2/model/pending_invitation.h"
#include "app/products/sc2/model/roster_batch.h"

namespace app {

/// A join request that the service has not answered yet.
struct PendingJoin {
    static constexpr Duration timeout = 15s;

    ConversationKey key;
    Instant requested_at;
};

/// The cross-fade from the previously selected tab.
struct TabTransition {
    static constexpr Duration length = 320ms;

    OpenChannel previous; ///< A copy, since the tab may have been closed.
    Instant started;
};

/// The only digest that is expanded, expanding or collapsing.
struct DigestToggle {
    static constexpr Duration length = 180ms;

    TabId tab_id;
    EntryNumber entry;
    Instant started;
    bool collapsing = false;
    toolkit::Scroll joined_scroll = toolkit::new_scroll();
    toolkit::Scroll left_scroll = toolkit::new_scroll();
};

/// What the StarCraft II window shows.
struct Sc2UiState {

    // Conversations. The party is one of them, but has no tab in the strip.
    TabSet<OpenChannel> tabs;
    std::optional<TabTransition> tab_transition;
    std::vector<PendingJoin> pending_joins;
    RelationContext relations; ///< Updated by `refresh_rosters`.

    // Text input.
    ChatInputs inputs;
    CompletionState completion;

    RosterBatch roster_batch;
    std::optional<DigestToggle> digest_toggle;

    // Reported by the service.
    ChannelDirectory directory;
    GroupDirectory groups;
    std::vector<sc2::chat::BlockedAccount> blocked_accounts;
    std::vector<PendingInvitation> pending_invitations; ///< Oldest first.
    std::uint64_t next_invitation_id = 1;

    // These functions return null if there is no such conversation.
    OpenChannel* selected_channel() { return tabs.shown(); }
    OpenChannel const* selected_channel() const { return tabs.shown(); }

    OpenChannel* channel_with_key(ConversationKey const&);
    OpenChannel* channel_on_slot(std::uint8_t);
    OpenChannel const* party() const;

    /// The keys of the tabs in order, without the party.
    std::vector<ConversationKey> tab_keys() const;
    /// Returns the name that the service has reported, or else a title made from the key.
    std::string title_of(ConversationKey const&) const;
    /// Returns the open group or public channel that the typed name or number stands for, or else a private channel.
    ConversationKey key_for_name(std::string_view) const;

    /// Removes animations that have ended. Returns whether any is still running.
    bool settle(Instant now);
};

} // namespace app
