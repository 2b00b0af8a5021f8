#pragma once
#include "core/error.h"
#include "core/games/wc3/records.h"
#include "system/secret.h"

namespace wc3 {

using Activities = std::vector<Wc3Activity>;

struct JoinedChannel {
    /// The service's id for the channel.
    SecretBuffer id;
    Wc3ChannelRoster roster;
    /// The `roster_revision` of the last change to this roster; 0 until the service has sent a roster.
    std::uint64_t revision = 0;

    bool has_roster() const { return revision != 0; }
};

/// The channels that the user is in, each known to the client by its slot. Notifications about others are ignored.
class JoinedChannels {
public:
    static constexpr std::size_t most_members = 4096;

    /// In the order of joining.
    std::vector<JoinedChannel> const& list() const { return channels_; }
    JoinedChannel const* in_slot(std::uint8_t) const;
    /// The selected channel if its roster has arrived, or else the first channel with a roster.
    JoinedChannel const* roster_ready() const;
    /// Grows with each change of any roster.
    std::uint64_t roster_revision() const { return roster_revision_; }

    // Replies of the service
    CoreResult<> join(ByteView id, std::string_view name);
    void leave(ByteView id, Activities&);
    /// Reports the channel again after a refused leave, since the client may have closed it already.
    void stay(ByteView id, Activities&);

    // Notifications of the service
    CoreResult<> on_channel_added(ByteView body, Activities&);
    void on_channel_removed(ByteView body, Activities&);
    CoreResult<> on_member_joined(ByteView body, Activities&);
    CoreResult<> on_member_left(ByteView body, Activities&);
    CoreResult<> on_message(ByteView body, Activities&);
    CoreResult<> on_presence(ByteView body);
    CoreResult<> on_presence_batch(ByteView body);

private:
    enum class Successor { First, Last };

    JoinedChannel* with_id(ByteView);
    JoinedChannel* named_in(ByteView notification);
    /// A channel whose name can't be shown gets a default name.
    CoreResult<JoinedChannel*> open(ByteView id, std::string_view name);
    /// Adds a number if another channel has this name, since the client identifies channels by name.
    void give_name(JoinedChannel&, std::string_view);
    void close(JoinedChannel&, Successor, Activities&);
    void note_change(JoinedChannel&);

    std::vector<JoinedChannel> channels_;
    std::optional<std::uint8_t> selected_slot_;
    std::uint64_t roster_revision_ = 0;
};

} // namespace wc3
