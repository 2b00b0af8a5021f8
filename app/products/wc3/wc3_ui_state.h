#pragma once

#include "app/chat/inputs.h"
#include "app/chat/roster.h"
#include "app/chat/tabs.h"
#include "app/chat/transcript.h"
#include "app/state/product_session.h"
#include "core/games/wc3/records.h"
#include "ui/products/wc3/roster.h"
#include "ui/products/wc3/transcript.h"

namespace app {

using ui::wc3::Wc3MemberStatus;
using ui::wc3::Wc3TranscriptEntry;

struct Wc3ChannelMember {
    std::uint64_t member_id = 0; ///< The account id.
    std::string name;            ///< The BattleTag.
    std::string portrait;        ///< The path of an asset.
    std::optional<std::string> clan_tag;
    Wc3MemberStatus status = Wc3MemberStatus::Online;
};

struct Wc3ChannelTab {
    TabId tab_id = 0;
    std::optional<std::uint8_t> slot; ///< Empty once the user is no longer in the channel.
    std::string name;
    bool unread = false;
    std::string draft;                     ///< An unsent line, kept while the composer is used for another channel.
    std::vector<Wc3ChannelMember> members; ///< The members as last reported.
    Roster<Wc3ChannelMember> roster;       ///< Has rows only while the tab is selected.
    Transcript<Wc3TranscriptEntry> transcript;

    /// The audience of lines sent to this channel.
    session::Audience audience() const { return {name, name}; }
    /// An entry's text, as copied to the clipboard.
    static std::string text_of(Wc3TranscriptEntry const& entry) { return ui::wc3::entry_text(entry).text; }
};

/// What the Warcraft III window shows.
struct Wc3UiState {
    ChatInputs inputs;
    TabSet<Wc3ChannelTab> tabs;
    std::vector<std::string> public_hall_names; ///< Sorted, without duplicates.
    wc3::Wc3ClanSnapshot clan;
    toolkit::Scroll clan_scroll = toolkit::new_scroll();

    // These functions return null if there is no such tab or member.
    Wc3ChannelTab* tab_in_slot(std::uint8_t);
    Wc3ChannelTab* tab_named(std::string_view);
    /// The user's entry in the selected tab, or else in any other tab.
    Wc3ChannelMember const* own_member(Account const&) const;

    void select_tab(std::size_t position, Instant now);
    /// Removes and returns the tab.
    Wc3ChannelTab close_channel(std::size_t position, Instant now);
    /// Adds a tab at the end and selects it.
    Wc3ChannelTab& open_channel(std::uint8_t slot, Instant now);
    /// Rebuilds the selected tab's roster from its members and its filter.
    void refresh_selected_channel(Instant now);

    /// Called when the session has ended. The transcripts and the composer's text stay.
    void disconnect(Instant now);
    /// Removes animations that have ended. Returns whether any is still running.
    bool settle(Instant now);

private:
    using RosterRows = std::vector<Roster<Wc3ChannelMember>::Row>;

    // Called before and after another tab is selected. The old tab's roster rows are passed on, so that the new tab's
    // rows can be animated from them.
    RosterRows turn_from_selected();
    void turn_to_selected(RosterRows previous, Instant now);
};

} // namespace app
