#pragma once

#include "core/games/sc2/chat/channel_slot.h"
#include "core/games/sc2/chat/friends.h"
#include "core/games/sc2/chat/portraits.h"
#include "core/games/sc2/native/presence.h"
#include "core/games/sc2/native/records/record.h"

#include <set>

namespace sc2::chat {

struct Link;

/// What is known of others beyond their names: who is who, who is a friend, who is present, how they look.
class People {
public:
    People(Link& link, PortraitTable table) : link_(link), portraits_(std::move(table)) {}

    PresenceStore const& presence() const { return presence_; }
    Friends const& friends() const { return friends_; }

    /// Learns from presence, profile and friend records, and from whoever comes into a channel.
    void offer_record(NativeRecord const&);

    /// Whether friends may be shown in another way since the last call.
    bool take_friends_change() { return std::exchange(friends_may_differ_, false); }

    /// Who plays this character: a friend, or else nobody who is known by more than its name.
    WhisperTarget player_of(ToonFullName const&) const;
    /// False as long as that could still turn out to be a friend.
    bool is_settled(ToonFullName const&) const;
    /// As the friends list calls them, or else the character's name with its number.
    Whisper::Correspondent correspondent(WhisperTarget const&, std::string_view otherwise) const;

    /// Reports comings and goings.
    void report(std::vector<Sc2ChatEvent>);

    /// Brings the members up to date and notes the portraits they lack. True if a member changed.
    bool refresh_slot(ChannelSlot&);

    /// Notes the portraits that friends lack, and asks for the characters of those known only by account.
    CoreResult<> look_after_friends();

    CoreResult<> send_due_profile_reads();

    FriendsSnapshot friends_snapshot() const;

private:
    bool on_presence_update(PresenceUpdate const&);
    void on_toon_name(ToonNameResolved const&);
    void on_friend_toons(FriendToonPage const&);
    bool refresh_member(Member&);
    /// Who a member is may show in their presence before any list tells it.
    bool settle(MemberEntry&, PresenceView const&);
    void note_character(ToonFullName const&, WhisperTarget const& player);

    Link& link_;
    PresenceStore presence_;
    Portraits portraits_;
    Friends friends_;
    std::set<std::uint32_t> friend_accounts_requested_;
    bool friends_may_differ_ = false;
    /// Friends' characters, by the friend's own entry. One who is no friend any more is still the same person.
    std::map<ToonFullName, WhisperTarget> players_;
    /// Characters that are no friend's, as long as the friends stay the same.
    std::set<ToonFullName> strangers_;
};

} // namespace sc2::chat
