#pragma once
#include "core/error.h"
#include "core/games/wc3/records.h"
#include "system/secret.h"

namespace wc3 {

using Activities = std::vector<Wc3Activity>;

struct JoinedChannel {
    /// What the service calls it.
    SecretBuffer id;
    Wc3ChannelRoster roster;
    /// The `roster_revision` of the roster's last change; 0 until the service has sent one.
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
    /// The selected channel if its roster has come, else the first whose has.
    JoinedChannel const* roster_ready() const;
    /// Grows with each change of any roster.
    std::uint64_t roster_revision() const { return roster_revision_; }

    // What the service has granted
    CoreResult<> join(ByteView id, std::string_view name);
    void leave(ByteView id, Activities&);
    /// It has not let the user leave, whose client may have closed the channel already.
    void stay(ByteView id, Activities&);

    // What it tells by itself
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
    /// One whose name can't be shown gets another.
    CoreResult<JoinedChannel*> open(ByteView id, std::string_view name);
    /// The client knows a channel by its name, so the second one of that name gets a number.
    void give_name(JoinedChannel&, std::string_view);
    void close(JoinedChannel&, Successor, Activities&);
    void note_change(JoinedChannel&);

    std::vector<JoinedChannel> channels_;
    std::optional<std::uint8_t> selected_slot_;
    std::uint64_t roster_revision_ = 0;
};

} // namespace wc3
