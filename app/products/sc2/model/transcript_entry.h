#pragma once

#include "app/products/sc2/model/channel_member.h"
#include "system/clock.h"

#include <variant>
#include <vector>

namespace app {

enum class InvitationOutcome : std::uint8_t { Declined, Joined, Pending, Accepted, Withdrawn };

/// One entry of a conversation's transcript.
struct TranscriptEntry {
    struct Info {
        std::string text;
    };
    /// The user has joined.
    struct Joined {
        std::string channel;
    };
    /// People who joined, or people who left, shortly after one another.
    struct Membership {
        std::vector<ChannelMember> members;
        Instant changed;
        bool left = false;
        bool expanded = false;
    };
    /// The people who joined and left a busy channel within a minute.
    struct Digest {
        std::vector<ChannelMember> joined, left;
        Instant opened;
    };
    struct Chat {
        ChannelMember speaker;
        std::string text;
        bool in_party = false; ///< The line was sent to the party. Other transcripts show party lines too.
    };
    struct Notice {
        std::string text;
    };
    struct PartyInvitation {
        std::string inviter;
        std::string text;
        std::uint64_t invitation_id = 0;
        std::uint64_t party = 0; ///< The party's number.
        InvitationOutcome outcome = InvitationOutcome::Pending;
    };
    using Content = std::variant<Info, Joined, Membership, Digest, Chat, Notice, PartyInvitation>;

    std::string time;
    Content content;

    /// Returns the content, or null if the entry is of another kind.
    template <class Kind>
    Kind const* as() const
    {
        return std::get_if<Kind>(&content);
    }
    template <class Kind>
    Kind* as()
    {
        return std::get_if<Kind>(&content);
    }

    /// The user can hide join and leave entries in the settings.
    bool is_visible(bool show_join_leave) const { return show_join_leave || !(as<Membership>() || as<Digest>()); }
};

} // namespace app
