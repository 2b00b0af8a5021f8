#pragma once

#include "app/chat/inputs.h"
#include "app/products/sc2/composer/composer_state.h"
#include "app/products/sc2/model/channel_directory.h"
#include "app/products/sc2/model/open_channel.h"
#include "app/products/sc2/model/pending_invitation.h"
#include "app/products/sc2/model/roster_batch.h"

namespace app {

/// A join that the service has yet to answer.
struct PendingJoin {
    static constexpr Duration patience = 15s;

    ConversationKey key;
    Instant requested_at;
};

/// The cross-fade from the tab that was left.
struct TabTransition {
    static constexpr Duration length = 320ms;

    OpenChannel left; ///< A copy.
    Instant started;
};

/// The one digest that is open, or on its way.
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
    RelationContext relations; ///< `refresh_rosters` keeps it in step.

    // Typing.
    ChatInputs inputs;
    CompletionState completion;

    RosterBatch roster_batch;
    std::optional<DigestToggle> digest_toggle;

    // What the service has told.
    ChannelDirectory directory;
    GroupDirectory groups;
    std::vector<sc2::chat::BlockedAccount> blocked_accounts;
    std::vector<PendingInvitation> pending_invitations; ///< Oldest first.
    std::uint64_t next_invitation_id = 1;

    // Each of these is null when there is no such conversation.
    OpenChannel* selected_channel() { return tabs.shown(); }
    OpenChannel const* selected_channel() const { return tabs.shown(); }

    OpenChannel* channel_with_key(ConversationKey const&);
    OpenChannel* channel_on_slot(std::uint8_t);
    OpenChannel const* party() const;

    /// The keys of the tabs in order, without the party.
    std::vector<ConversationKey> tab_keys() const;
    /// The best name that we know.
    std::string title_of(ConversationKey const&) const;

    /// Forgets the motions that have ended. Answers whether any goes on.
    bool settle(Instant now);
};

} // namespace app
