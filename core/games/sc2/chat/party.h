#pragma once

#include "core/error.h"
#include "core/games/sc2/chat/channel_slot.h"

#include <map>
#include <set>

namespace sc2::chat {

struct Link;

/// The one party that the user is in or invited to. Its channel goes from invited to accepted to published: the
/// others count the user in only once the user has published an online status there.
class Party {
public:
    struct Channel : ChannelSlot {
        std::uint8_t index = 0;
        bool join_reported = false;
    };

    explicit Party(Link& link) : link_(link) {}

    /// Null without a party.
    Channel* channel() { return channel_ ? &*channel_ : nullptr; }
    Channel const* channel() const { return channel_ ? &*channel_ : nullptr; }
    bool is_on(std::uint8_t channel_index) const { return channel_ && channel_->index == channel_index; }

    CoreResult<> answer_invitation(std::uint8_t channel_index, bool accept);
    CoreResult<> leave();

    /// The service doesn't always say that a record is about the party.
    bool concerns(ChatJoin const&) const;
    bool concerns(ChatMembership const&) const;

    void on_invitation(std::uint8_t channel_index);
    CoreResult<> on_join(ChatJoin const&);
    CoreResult<> on_membership(ChatMembership const&);

    /// No party is on this index any more, nor an invitation to one.
    void release(std::uint8_t channel_index);

    void report_roster();

private:
    void open_channel(std::uint8_t channel_index);
    void identify_local_member(std::uint8_t channel_index);
    CoreResult<> publish_status(std::uint8_t channel_index);
    void report_join_once();
    void forget(std::uint8_t channel_index);
    void trace(std::string_view message) const;

    Link& link_;
    std::optional<Channel> channel_;
    /// The rosters of further parties that have invited the user. The service lists them only once.
    std::map<std::uint8_t, ChannelSlot> set_aside_;
    std::set<std::uint8_t> invited_;
    std::set<std::uint8_t> accepted_;
    std::set<std::uint8_t> published_;
};

} // namespace sc2::chat
