#pragma once

#include "core/error.h"
#include "core/games/sc2/chat/channel_slot.h"

#include <map>

namespace sc2::chat {

struct Link;
class People;

/// The parties that the user is in or invited to, by the index of their channels. Each goes from invited to accepted to
/// published: the others count the user in only once the user has published an online status there.
class Party {
public:
    struct Channel : ChannelSlot {
        enum class Stage { Listed, Invited, Accepted, Published };

        std::uint8_t index = 0;
        Stage stage = Stage::Listed;
        bool join_reported = false;
        /// Of further invitations. The last may be another party's, whose listing then follows.
        std::vector<std::uint64_t> later_numbers;

        std::uint64_t number() const { return key->get_if<ConversationKey::Party>()->number; }
        bool is_open_under(std::uint64_t number) const;
    };

    Party(Link& link, People& people) : link_(link), people_(people) {}

    /// The one that has the `party_slot`. Null without a party.
    Channel* channel() { return shown_ ? &parties_.at(*shown_) : nullptr; }
    Channel const* channel() const { return shown_ ? &parties_.at(*shown_) : nullptr; }
    bool is_on(std::uint8_t channel_index) const { return shown_ == channel_index; }

    /// What has ended can't be accepted, and need not be declined.
    CoreResult<> answer_invitation(std::uint8_t channel_index, std::uint64_t party, bool accept);
    CoreResult<> leave();

    /// The service doesn't always say that a record is about the party.
    bool concerns(ChatJoin const&) const;
    bool concerns(ChatMembership const&) const;

    /// Gives the party's number.
    std::uint64_t on_invitation(std::uint8_t channel_index);
    CoreResult<> on_join(ChatJoin const&);
    CoreResult<> on_membership(ChatMembership const&);

    /// No party is on this index any more, nor an invitation to one.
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
    /// The service lists their members only once, so those of further invitations are kept as well.
    std::map<std::uint8_t, Channel> parties_;
    std::optional<std::uint8_t> shown_;
};

} // namespace sc2::chat
