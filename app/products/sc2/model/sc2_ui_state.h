#pragma once

#include "app/products/sc2/composer/composer_state.h"
#include "app/products/sc2/model/channel_directory.h"
#include "app/products/sc2/model/open_channel.h"
#include "app/products/sc2/model/pending_invitation.h"
#include "app/products/sc2/model/roster_batch.h"
#include "ui/foundation/animation_table.h"
#include "ui/foundation/text_input.h"
#include "ui/patterns/row_animation.h"
#include "ui/patterns/tabs.h"

namespace app {

/// Who gets the keys.
enum class InputRole : std::uint8_t { None, Composer, Roster };

/// A join that the service has yet to answer.
struct PendingJoin {
    static constexpr Duration patience = 15s;

    ConversationKey key;
    Instant requested_at;
};

/// A tab that shrinks away. It is left and removed when that has ended.
struct ClosingTab {
    static constexpr Duration length = 150ms;

    TabId tab_id;
    Instant started;
};

/// The cross-fade from the tab that was left.
struct TabTransition {
    static constexpr Duration length = 320ms;

    OpenChannel left; ///< A copy.
    Instant started;
};

/// Rows growing into and shrinking out of a member list.
struct RosterTransition {
    TabId tab_id;
    Instant started;
    ui::RowAnimation rows;
    std::vector<RosterListItem> previous; ///< Where the leaving rows are still to be found.
};

/// The newest line of the selected tab, fading in.
struct Arrival {
    static constexpr Duration length = 350ms;

    TabId tab_id;
    EntryNumber entry;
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
    static constexpr Duration tab_switch_time = 235ms;

    // Conversations. The party is one of them, but has no tab in the strip.
    std::vector<OpenChannel> channels;
    std::size_t selected = 0; ///< Past the end, it selects nothing.
    TabId next_tab_id = 0;
    std::vector<PendingJoin> pending_joins;
    RelationContext relations; ///< `refresh_rosters` keeps it in step.

    // The tab strip.
    ui::TabStripState tab_strip;
    ui::AnimationTable tab_animations;
    std::optional<TabId> hovered_tab;
    std::optional<ClosingTab> closing_tab;
    std::optional<Instant> tab_switched_at;
    std::optional<TabTransition> tab_transition;

    // Typing.
    InputRole input_role = InputRole::None;
    std::shared_ptr<ui::TextInputView> composer = ui::TextInputView::create("Press Enter to chat");
    CompletionState completion;
    bool party_mode = false; ///< Plain lines go to the party.

    // The member list.
    std::shared_ptr<ui::TextInputView> roster_filter = ui::TextInputView::create("Filter members");
    toolkit::Scroll roster_scroll = toolkit::new_scroll();
    std::optional<RosterTransition> roster_transition;
    RosterBatch roster_batch;

    // The transcript.
    std::optional<Arrival> arrival;
    std::optional<DigestToggle> digest_toggle;

    // What the service has told.
    ChannelDirectory directory;
    GroupDirectory groups;
    std::vector<sc2::chat::BlockedAccount> blocked_accounts;
    std::vector<PendingInvitation> pending_invitations; ///< Oldest first.
    std::uint64_t next_invitation_id = 1;

    // Each of these is null when there is no such conversation.
    OpenChannel* selected_channel() { return selected < channels.size() ? &channels[selected] : nullptr; }
    OpenChannel const* selected_channel() const { return selected < channels.size() ? &channels[selected] : nullptr; }
    OpenChannel* channel_with_id(TabId);
    OpenChannel* channel_with_key(ConversationKey const&);
    OpenChannel* channel_on_slot(std::uint8_t);
    OpenChannel const* joined_party() const;

    std::size_t position_of(OpenChannel const& channel) const { return &channel - channels.data(); }
    /// The keys of the tabs in order, without the party.
    std::vector<ConversationKey> tab_keys() const;
    /// The best name that we know.
    std::string title_of(ConversationKey const&) const;
};

} // namespace app
