#pragma once
#include "core/games/scr/records.h"

#include <deque>
#include <unordered_map>

namespace scr {

/// The channel that the user is in or was in last, with its members, in order of arrival, and their avatars.
class CurrentChannel {
public:
    static constexpr std::size_t most_members = 4096;

    /// Entering the current channel again without a member list keeps its members.
    void enter(ScrChannelSnapshot);
    void leave();

    /// Adds the member, or replaces the one with the same name.
    void put(ScrMember);
    void remove(std::string_view name);

    /// Returns the next member whose avatar should be requested. Returns each name only once.
    std::optional<std::string> take_avatar_wish();
    bool wishes_for_avatars() const { return !avatar_queue_.empty(); }
    void learn_avatar(std::string_view name, std::optional<ScrProfileAvatar>);

    /// Absent before the first join.
    std::optional<ScrChannelSnapshot> const& snapshot() const { return channel_; }
    /// Absent before the first join, and after a removal.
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
    /// The avatars requested so far. Absent values are members without an avatar.
    std::unordered_map<Key, std::optional<ScrProfileAvatar>> avatars_;
    /// Members whose avatars are yet to be requested. A member who leaves is removed.
    std::deque<Key> avatar_queue_;
};

} // namespace scr
