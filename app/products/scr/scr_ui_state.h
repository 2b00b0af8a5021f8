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
    std::string key; ///< Tells it from all others.
    std::string name;
    std::string draft;                     ///< The line that the user was writing when they turned away.
    bool left = false;                     ///< The user is no longer in it.
    bool disconnected = false;             ///< The lines of the next one go on below these.
    std::vector<ScrChannelMember> members; ///< As last reported.
    Roster<ScrChannelMember> roster;
    Transcript<ScrTranscriptEntry> transcript;

    // Both ignore the case of ASCII letters, and are null when nobody has that name.
    ScrChannelMember const* member_by_name(std::string_view) const;
    ScrChannelMember const* member_by_account_name(std::optional<std::string> const&) const;

    /// For whom a line is that is said here.
    session::Audience audience() const { return {key, name}; }
    /// Makes the roster's rows anew, from the members and its filter.
    void refresh_roster(Instant now);
    /// An entry as it is copied.
    std::string text_of(ScrTranscriptEntry const&) const;
};

/// What the StarCraft: Remastered window shows. The user is in one channel at a time.
struct ScrUiState {
    ChatInputs inputs;
    std::optional<ScrChannel> channel;
    AvatarFolder avatars;
    std::map<std::string, ScrAvatar> friend_avatars; ///< By full name.

    /// The channel that the user is in. Null without one.
    ScrChannel const* joined_channel() const { return channel && !channel->left ? &*channel : nullptr; }

    /// The session has ended. What was said and what the composer holds stay.
    void disconnect(Instant now);
    /// Forgets the motions that have ended. Answers whether any goes on.
    bool settle(Instant now);
};

} // namespace app
