#pragma once

#include "app/products/sc2/model/channel_member.h"
#include "system/clock.h"

#include <variant>
#include <vector>

namespace app {

enum class InvitationOutcome : std::uint8_t { Declined, Joined, Pending, Accepted };

/// One entry of a conversation's transcript.
struct TranscriptEntry {
    struct Info {
        std::string text;
    };
    /// The user has joined.
    struct Joined {
        std::string channel;
    };
    /// People who came, or people who went, shortly after one another.
    struct Membership {
        std::vector<ChannelMember> members;
        Instant changed;
        bool left = false;
        bool expanded = false;
    };
    /// A minute of coming and going in a busy channel.
    struct Digest {
        std::vector<ChannelMember> joined, left;
        Instant opened;
    };
    struct Chat {
        ChannelMember speaker;
        std::string text;
        bool in_party = false; ///< It was said there, whichever transcript shows it.
    };
    struct Notice {
        std::string text;
    };
    struct PartyInvitation {
        std::string inviter;
        std::string text;
        std::uint64_t invitation_id = 0;
        std::uint64_t party = 0; ///< Its number.
        InvitationOutcome outcome = InvitationOutcome::Pending;
    };
    using Content = std::variant<Info, Joined, Membership, Digest, Chat, Notice, PartyInvitation>;

    std::string time;
    Content content;

    /// The content, or null if it is of another kind.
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

    /// The user may choose to see no coming and going.
    bool is_visible(bool show_join_leave) const { return show_join_leave || !(as<Membership>() || as<Digest>()); }
};

} // namespace app
