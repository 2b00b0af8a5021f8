#include "core/games/scr/current_channel.h"

#include "core/games/scr/attributes.h"
#include "system/unicode.h"

#include <algorithm>

namespace scr {
namespace {

/// With more avatars than this, those of people who have left are dropped.
constexpr std::size_t most_avatars = 2 * CurrentChannel::most_members;

} // namespace

void CurrentChannel::enter(ScrChannelSnapshot channel)
{
    auto arrivals = std::exchange(channel.members, {});
    if (arrivals.empty() && joined_id() == channel.id)
        channel.members = std::move(channel_->members);
    else
        forget_members();
    channel_ = std::move(channel);
    ++revision_;
    for (auto& member : arrivals)
        put(std::move(member));
}

void CurrentChannel::leave()
{
    forget_members();
    if (channel_)
        channel_->left = true;
    ++revision_;
}

void CurrentChannel::forget_members()
{
    if (channel_)
        channel_->members.clear();
    positions_.clear();
    avatar_queue_.clear();
}

void CurrentChannel::put(ScrMember member)
{
    if (!joined_id() || member.name.empty())
        return;
    auto key = unicode::to_lower(member.name);
    auto const known_avatar = avatars_.find(key);
    if (known_avatar != avatars_.end())
        member.avatar = known_avatar->second;
    bool const lacks_avatar = known_avatar == avatars_.end() && !attributes::avatar_text(member);

    auto& members = channel_->members;
    bool is_queued = false;
    if (auto const position = positions_.find(key); position != positions_.end()) {
        auto& former = members[position->second];
        if (former == member)
            return;
        former = std::move(member);
        is_queued = lacks_avatar && std::ranges::count(avatar_queue_, key) > 0;
    } else if (members.size() < most_members) {
        positions_.emplace(key, members.size());
        members.push_back(std::move(member));
    } else {
        return;
    }
    if (lacks_avatar && !is_queued)
        avatar_queue_.push_back(std::move(key));
    ++revision_;
}

void CurrentChannel::remove(std::string_view name)
{
    auto const gone = positions_.extract(unicode::to_lower(name));
    if (!gone)
        return;
    channel_->members.erase(channel_->members.begin() + static_cast<std::ptrdiff_t>(gone.mapped()));
    for (auto& [key, position] : positions_)
        position -= position > gone.mapped();
    std::erase(avatar_queue_, gone.key());
    ++revision_;
}

std::optional<std::string> CurrentChannel::take_avatar_wish()
{
    if (avatar_queue_.empty())
        return std::nullopt;
    if (avatars_.size() >= most_avatars)
        std::erase_if(avatars_, [this](auto const& entry) { return !positions_.contains(entry.first); });

    auto const key = std::move(avatar_queue_.front());
    avatar_queue_.pop_front();
    avatars_.emplace(key, std::nullopt);
    return channel_->members[positions_.at(key)].name;
}

void CurrentChannel::learn_avatar(std::string_view name, std::optional<ScrProfileAvatar> avatar)
{
    auto const key = unicode::to_lower(name);
    auto const position = positions_.find(key);
    if (position != positions_.end() && std::exchange(channel_->members[position->second].avatar, avatar) != avatar)
        ++revision_;
    avatars_.insert_or_assign(key, std::move(avatar));
}

} // namespace scr
