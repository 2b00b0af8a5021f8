#pragma once

#include "app/chat/inputs.h"
#include "app/chat/roster.h"
#include "app/chat/transcript.h"
#include "app/products/scr/avatars.h"
#include "core/session/audience.h"
#include "ui/products/scr/roster.h"
#include "ui/products/scr/transcript.h"

namespace app {

using ui::scr::ScrMemberStatus;
using ui::scr::ScrTranscriptEntry;

struct ScrChannelMember {
    std::uint32_t member_id = 0;
    std::string name;
    std::optional<std::string> account_name; ///< The BattleTag.
    ScrAvatar avatar;
    bool is_operator = false;
    ScrMemberStatus status = ScrMemberStatus::Online;
};

struct ScrChannel {
    std::uint32_t id = 0;
    std::string key; ///< Identifies the channel, even across reconnects.
    std::string name;
    std::string draft;                     ///< An unsent line, kept while the composer is used for another channel.
    bool left = false;                     ///< The user is no longer in the channel.
    bool disconnected = false;             ///< The session has ended. The next channel continues this transcript.
    std::vector<ScrChannelMember> members; ///< The members as last reported.
    Roster<ScrChannelMember> roster;
    Transcript<ScrTranscriptEntry> transcript;

    // Both functions ignore the case of ASCII letters, and return null if there is no such member.
    ScrChannelMember const* member_by_name(std::string_view) const;
    ScrChannelMember const* member_by_account_name(std::optional<std::string> const&) const;

    /// The audience of lines sent to this channel.
    session::Audience audience() const { return {key, name}; }
    /// Rebuilds the roster's rows from `members` and the filter.
    void refresh_roster(Instant now);
    /// An entry's text, as copied to the clipboard.
    std::string text_of(ScrTranscriptEntry const&) const;
};

/// What the StarCraft: Remastered window shows. The user is in one channel at a time.
struct ScrUiState {
    ChatInputs inputs;
    std::optional<ScrChannel> channel;
    AvatarFolder avatars;
    std::map<std::string, ScrAvatar> friend_avatars; ///< By full name.

    /// Returns null if the user is in no channel.
    ScrChannel const* joined_channel() const { return channel && !channel->left ? &*channel : nullptr; }

    /// Called when the session has ended. The transcript and the composer's text stay.
    void disconnect(Instant now);
    /// Removes animations that have ended. Returns whether any is still running.
    bool settle(Instant now);
};

} // namespace app
