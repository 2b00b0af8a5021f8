/*
 * Fills the friends panel and gives friends the avatars of channel members. `set_social_friends`
 * replaces the entries, `refresh_friend_avatars` matches them against the channel and stores the
 * result in `friend_avatars`, and `show_friend_avatars` turns that into portraits. The matching
 * has to be repeated whenever the friends or the members change.
 */
#include "app/products/scr/friends.h"

#include "app/products/scr/scr_ui_state.h"
#include "system/strings.h"

#include <unordered_map>

namespace app {
namespace {

using AvatarMap = std::unordered_map<std::string, ScrAvatar>;

/// The channel members' avatars, by name and by BattleTag in lower case.
AvatarMap channel_avatar_map(ScrUiState const& state)
{
    AvatarMap avatars;
    if (!state.channel)
        return avatars;
    for (auto const& member : state.channel->members) {
        // Members without an avatar are skipped, so that they can't overwrite one stored under the
        // same name.
        if (!member.avatar)
            continue;
        avatars[strings::ascii_lower(member.name)] = member.avatar;
        if (member.account_name)
            avatars[strings::ascii_lower(*member.account_name)] = member.avatar;
    }
    return avatars;
}

ScrAvatar avatar_of(SocialEntry const& entry, AvatarMap const& avatars)
{
    // The full name is tried first, as it is more specific than the short one, which a stranger in
    // the channel may share.
    for (auto const& name : {entry.full_name, entry.name})
        if (auto const found = avatars.find(strings::ascii_lower(name)); found != avatars.end())
            return found->second;
    return std::nullopt;
}

SocialEntry entry_of(scr::ScrFriend const& person)
{
    using enum PresenceStatus;
    // Indexed by `scr::ScrFriendStatus`.
    constexpr PresenceStatus presences[] = {Available, InGame, Offline, Available};
    auto entry = SocialEntry::of({person.name});
    entry.presence = presences[static_cast<std::size_t>(person.status)];
    // Without an account id, the entry keeps the target that `SocialEntry::of` gave it.
    if (person.account_id)
        entry.target = {WhisperTarget::AccountId{*person.account_id}};
    return entry;
}

} // namespace

void set_social_friends(OmbrivantelView& view, std::vector<scr::ScrFriend> const& friends)
{
    std::vector<SocialEntry> entries;
    std::ranges::transform(friends, std::back_inserter(entries), entry_of);
    // The entries must be in place before the refresh, which reads them back from the session.
    view.session(ProductKind::Remastered).social.set_friends(std::move(entries));
    refresh_friend_avatars(view);
}

void refresh_friend_avatars(OmbrivantelView& view)
{
    auto& state = *view.scr_ui;
    auto const avatars = channel_avatar_map(state);
    state.friend_avatars.clear();
    // Friends without a match are stored too, with an empty avatar. `show_friend_avatars` skips
    // names that are not in the map, so this is what gives them the default picture.
    for (auto const& entry : view.session(ProductKind::Remastered).social.entries)
        state.friend_avatars[entry.full_name] = avatar_of(entry, avatars);
}

void show_friend_avatars(OmbrivantelView& view)
{
    auto const& avatars = view.scr_ui->friend_avatars;
    for (auto& entry : view.session(ProductKind::Remastered).social.entries)
        if (auto const found = avatars.find(entry.full_name); found != avatars.end())
            entry.portrait = PortraitImage{avatar_image(view, found->second)};
}

} // namespace app
