#pragma once
#include "core/games/scr/records.h"

#include <deque>
#include <unordered_map>

namespace scr {

/// The channel that the user is in, or was in last, with its members in the order of their arrival and their avatars.
class CurrentChannel {
public:
    static constexpr std::size_t most_members = 4096;

    /// Coming into the same channel again without members keeps those who are there.
    void enter(ScrChannelSnapshot);
    void leave();

    /// Adds the member, or replaces the one of that name.
    void put(ScrMember);
    void remove(std::string_view name);

    /// The next member whose avatar is worth asking for. Nobody is named twice.
    std::optional<std::string> take_avatar_wish();
    bool wishes_for_avatars() const { return !avatar_queue_.empty(); }
    void learn_avatar(std::string_view name, std::optional<ScrProfileAvatar>);

    /// Absent before the first join.
    std::optional<ScrChannelSnapshot> const& snapshot() const { return channel_; }
    /// Absent after a removal as well.
    std::optional<std::uint32_t> joined_id() const
    {
        return channel_ && !channel_->left ? std::optional(channel_->id) : std::nullopt;
    }
    /// Grows with every change of the snapshot.
    std::uint64_t revision() const { return revision_; }

private:
    /// A name in lower case.
    using Key = std::string;

    void forget_members();

    std::optional<ScrChannelSnapshot> channel_;
    std::uint64_t revision_ = 0;
    std::unordered_map<Key, std::size_t> positions_;
    /// Of all who were asked for, also of those who have none.
    std::unordered_map<Key, std::optional<ScrProfileAvatar>> avatars_;
    /// Holds only members.
    std::deque<Key> avatar_queue_;
};

} // namespace scr
