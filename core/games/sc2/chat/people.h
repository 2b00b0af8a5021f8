#pragma once

#include "core/games/sc2/chat/channel_slot.h"
#include "core/games/sc2/chat/friends.h"
#include "core/games/sc2/chat/portraits.h"
#include "core/games/sc2/native/presence.h"
#include "core/games/sc2/native/records/record.h"

#include <set>

namespace sc2::chat {

struct Link;

/// What the session knows about other people: friends, presence, portraits, and who plays which character.
class People {
public:
    People(Link& link, PortraitTable table) : link_(link), portraits_(std::move(table)) {}

    PresenceStore const& presence() const { return presence_; }
    Friends const& friends() const { return friends_; }

    /// Updates what is known from presence, profile, friend and character-name records. Ignores other records.
    void offer_record(NativeRecord const&);

    /// Whether the friends snapshot may have changed since the last call.
    bool take_friends_change() { return std::exchange(friends_may_differ_, false); }

    /// The friend who plays this character, or else the character's name.
    WhisperTarget player_of(ToonFullName const&) const;
    /// False while the character could still turn out to be a friend's.
    bool is_settled(ToonFullName const&) const;
    /// Named as in the friends list, or else with the character's full name, or else `otherwise`.
    Whisper::Correspondent correspondent(WhisperTarget const&, std::string_view otherwise) const;

    /// Reports membership events. Members who join are matched with the friends first.
    void report(std::vector<Sc2ChatEvent>);

    /// Updates the members and queues their missing portraits. Returns whether a member changed.
    bool refresh_slot(ChannelSlot&);

    /// Queues the missing portraits of friends, and requests the characters of friends who are known only by account.
    CoreResult<> look_after_friends();

    CoreResult<> send_due_profile_reads();

    FriendsSnapshot friends_snapshot() const;

private:
    bool on_presence_update(PresenceUpdate const&);
    void on_toon_name(ToonNameResolved const&);
    void on_friend_toons(FriendToonPage const&);
    bool refresh_member(Member&);
    /// Matches a member with a friend, also by the ids in `PresenceView`. Returns whether `person` changed.
    bool settle(MemberEntry&, PresenceView const&);
    void note_character(ToonFullName const&, WhisperTarget const& player);

    Link& link_;
    PresenceStore presence_;
    Portraits portraits_;
    Friends friends_;
    std::set<std::uint32_t> friend_accounts_requested_;
    bool friends_may_differ_ = false;
    /// The account or character that identifies a friend, by the friend's character name. Keeps former friends.
    std::map<ToonFullName, WhisperTarget> players_;
    /// Characters that belong to no friend. Cleared when the friends change.
    std::set<ToonFullName> strangers_;
};

} // namespace sc2::chat
