#pragma once

#include "core/games/sc2/chat/channel_slot.h"
#include "core/games/sc2/chat/friends.h"
#include "core/games/sc2/chat/portraits.h"
#include "core/games/sc2/native/presence.h"
#include "core/games/sc2/native/records/record.h"

#include <set>

namespace sc2::chat {

struct Link;

/// What is known of others beyond their names: who is a friend, who is present, how they look.
class People {
public:
    People(Link& link, PortraitTable table) : link_(link), portraits_(std::move(table)) {}

    PresenceStore const& presence() const { return presence_; }
    Friends const& friends() const { return friends_; }

    /// Learns from presence, profile and friend records. True if presence or a portrait may have changed how a
    /// friend is shown.
    bool offer_record(NativeRecord const&);

    /// Brings the members up to date and notes the portraits they lack. True if a member changed.
    bool refresh_slot(ChannelSlot&);

    /// Notes the portraits that friends lack, and asks for the characters of those known only by account.
    CoreResult<> look_after_friends();

    CoreResult<> send_due_profile_reads();

    FriendsSnapshot friends_snapshot() const;

private:
    bool on_presence_update(PresenceUpdate const&);
    bool refresh_member(Member&);

    Link& link_;
    PresenceStore presence_;
    Portraits portraits_;
    Friends friends_;
    std::set<std::uint32_t> friend_accounts_requested_;
};

} // namespace sc2::chat
