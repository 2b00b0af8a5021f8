#pragma once

#include "core/error.h"
#include "core/games/sc2/chat/channel_slot.h"

#include <map>

namespace sc2::chat {

struct Link;
class People;

/// The parties that the user is in or invited to, by channel index. A party's stage goes from invited to accepted to
/// published: the other members see the user as joined only after the user has published an online status.
class Party {
public:
    struct Channel : ChannelSlot {
        enum class Stage { Listed, Invited, Accepted, Published };

        std::uint8_t index = 0;
        Stage stage = Stage::Listed;
        bool join_reported = false;
        /// Numbers of later invitations on this index. The last may be for a new party, whose member list follows.
        std::vector<std::uint64_t> later_numbers;

        std::uint64_t number() const { return key->get_if<ConversationKey::Party>()->number; }
        bool is_open_under(std::uint64_t number) const;
    };

    Party(Link& link, People& people) : link_(link), people_(people) {}

    /// The party shown in `party_slot`. Null if there is none.
    Channel* channel() { return shown_ ? &parties_.at(*shown_) : nullptr; }
    Channel const* channel() const { return shown_ ? &parties_.at(*shown_) : nullptr; }
    bool is_on(std::uint8_t channel_index) const { return shown_ == channel_index; }

    /// If the invitation is no longer open, accepting fails and declining does nothing.
    CoreResult<> answer_invitation(std::uint8_t channel_index, std::uint64_t party, bool accept);
    CoreResult<> leave();

    /// Whether the record is about a party. The service doesn't always mark such records.
    bool concerns(ChatJoin const&) const;
    bool concerns(ChatMembership const&) const;

    /// Returns the party's number.
    std::uint64_t on_invitation(std::uint8_t channel_index);
    CoreResult<> on_join(ChatJoin const&);
    CoreResult<> on_membership(ChatMembership const&);

    /// Removes the party or invitation from this index.
    void release(std::uint8_t channel_index);

    void report_roster();

private:
    Channel& on(std::uint8_t channel_index);
    std::uint64_t draw_number() const;
    void make_room_for_another(std::uint8_t channel_index);
    void show(Channel&);
    void identify_local_member(Channel&) const;
    CoreResult<> publish_status(Channel&);
    void report_join_once(Channel&);
    void trace(std::string_view message) const;

    Link& link_;
    People& people_;
    /// Includes parties with only an invitation, because the service lists a party's members just once.
    std::map<std::uint8_t, Channel> parties_;
    std::optional<std::uint8_t> shown_;
};

} // namespace sc2::chat
