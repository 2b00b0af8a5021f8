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
    std::uint64_t member_id = 0; ///< The account's.
    std::string name;            ///< The BattleTag.
    std::string portrait;        ///< The path of an asset.
    std::optional<std::string> clan_tag;
    Wc3MemberStatus status = Wc3MemberStatus::Online;
};

struct Wc3ChannelTab {
    TabId tab_id = 0;
    std::optional<std::uint8_t> slot; ///< None once the user is no longer in it.
    std::string name;
    bool unread = false;
    std::string draft;                     ///< The line that the user was writing here when they turned away.
    std::vector<Wc3ChannelMember> members; ///< As last reported.
    Roster<Wc3ChannelMember> roster;       ///< It has rows only while the tab is selected.
    Transcript<Wc3TranscriptEntry> transcript;

    /// For whom a line is that is said here.
    session::Audience audience() const { return {name, name}; }
    /// An entry as it is copied.
    static std::string text_of(Wc3TranscriptEntry const& entry) { return ui::wc3::entry_text(entry).text; }
};

/// What the Warcraft III window shows.
struct Wc3UiState {
    ChatInputs inputs;
    TabSet<Wc3ChannelTab> tabs;
    std::vector<std::string> public_hall_names; ///< Sorted, and each once.
    wc3::Wc3ClanSnapshot clan;
    toolkit::Scroll clan_scroll = toolkit::new_scroll();

    // Each of these is null when there is no such tab or member.
    Wc3ChannelTab* tab_in_slot(std::uint8_t);
    Wc3ChannelTab* tab_named(std::string_view);
    /// The user, as the selected tab lists them or else another.
    Wc3ChannelMember const* own_member(Account const&) const;

    void select_tab(std::size_t position, Instant now);
    /// Removes the tab and answers it.
    Wc3ChannelTab close_channel(std::size_t position, Instant now);
    /// Adds a tab at the end and selects it.
    Wc3ChannelTab& open_channel(std::uint8_t slot, Instant now);
    /// Makes the selected tab's roster anew, from its members and its filter.
    void refresh_selected_channel(Instant now);

    /// The session has ended. What was said and what the composer holds stay.
    void disconnect(Instant now);
    /// Forgets the motions that have ended. Answers whether any goes on.
    bool settle(Instant now);

private:
    using RosterRows = std::vector<Roster<Wc3ChannelMember>::Row>;

    /// Whenever another tab is to be shown, the rows that the one answers go to the other, which slides on from them.
    RosterRows turn_from_selected();
    void turn_to_selected(RosterRows previous, Instant now);
};

} // namespace app
