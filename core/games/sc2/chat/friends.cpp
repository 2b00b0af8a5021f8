#include "core/games/sc2/chat/friends.h"

#include "core/battle_tag.h"
#include "core/games/sc2/bsn/value.h"
#include "core/games/sc2/chat/portraits.h"
#include "core/games/sc2/native/presence.h"
#include "core/safe_text.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <utility>

namespace sc2::chat {
namespace {

constexpr auto starcraft_2 = bsn::fourcc("S2");

/// For a friend's region that doesn't fit the byte of a toon handle.
constexpr std::uint8_t fallback_region = 1;

template <class T>
void take_if_given(std::optional<T>& kept, std::optional<T> const& given)
{
    if (given)
        kept = given;
}

/// The character's name stays as it came: it addresses the friend.
FriendEntry with_safe_texts(FriendEntry entry)
{
    for (auto* const text : {&entry.display_name, &entry.full_name, &entry.note})
        *text = safe_optional_text(*text);
    return entry;
}

void merge(FriendEntry& kept, FriendEntry const& update)
{
    take_if_given(kept.display_name, update.display_name);
    take_if_given(kept.full_name, update.full_name);
    take_if_given(kept.note, update.note);
    take_if_given(kept.profile, update.profile);
    take_if_given(kept.toon_name, update.toon_name);
}

bool could_mean(std::string_view name, std::optional<std::string> const& known_name)
{
    if (!known_name)
        return false;
    auto const is_name = [name](std::string_view form) { return strings::equal_ignoring_ascii_case(form, name); };
    auto const whole = unicode::trim(*known_name);
    auto const words = unicode::split_white_space(whole);
    return is_name(whole) || is_name(strip_discriminator(whole)) || (!words.empty() && is_name(words.front()));
}

WhisperTarget target_without_presence(FriendEntry const& entry)
{
    if (entry.toon_name)
        return {WhisperTarget::ToonName{*entry.toon_name}};
    if (auto const toon = toon_of(entry))
        return {WhisperTarget::Toon{*toon}};
    return {WhisperTarget::AccountId{*account_of(entry)}};
}

FriendSnapshotEntry snapshot_entry(FriendEntry const& entry, PresenceStore const& presence, Portraits const& portraits)
{

    FriendSnapshotEntry shown{
        .name = listed_name(entry),
        .full_name = entry.full_name,
        .note = entry.note,
        .portrait = portraits.portrait_at(entry.profile),
        .presence = PresenceKind::Offline,
        .target = target_without_presence(entry),
    };
    if (auto const presence_id = friend_presence_id(entry, presence)) {
        shown.presence = presence.view_of(*presence_id).view_kind;
        shown.target = {WhisperTarget::MemberId{*presence_id}};
    }
    return shown;
}

bool is_present(FriendSnapshotEntry const& entry)
{
    return entry.presence != PresenceKind::Offline && entry.presence != PresenceKind::Unknown;
}

void fill_in_from_namesake(FriendSnapshotEntry& kept, FriendSnapshotEntry const& namesake)
{
    if (!kept.portrait)
        kept.portrait = namesake.portrait;
    if (!is_present(kept) && is_present(namesake)) {
        kept.presence = namesake.presence;
        kept.target = namesake.target;
    }
}

} // namespace

void apply_friend_updates(Friends& friends, FriendsPage const& page)
{
    for (auto const& [operation, told] : page.updates) {
        auto const entry = with_safe_texts(told);
        if (operation == FriendUpdateOperation::Remove)
            friends.erase(entry.identity);
        else if (auto const [kept, is_new] = friends.try_emplace(entry.identity, entry); !is_new)
            merge(kept->second, entry);
    }
}

void apply_friend_toons(Friends& friends, FriendToonPage const& page)
{
    for (auto const& toon : page.entries) {
        auto const found = friends.find({FriendIdentity::Account{toon.account_id}});
        if (toon.program_id != starcraft_2 || found == friends.end())
            continue;
        take_if_given(found->second.profile, toon.profile);
        found->second.toon_name = toon.toon_name;
    }
}

FriendEntry const* friend_with_account(Friends const& friends, std::uint32_t account_id)
{
    auto const found = friends.find({FriendIdentity::Account{account_id}});
    return found == friends.end() ? nullptr : &found->second;
}

FriendEntry const* friend_named(Friends const& friends, std::string_view name)
{
    for (auto const& [identity, entry] : friends) {
        if (could_mean(name, entry.display_name) || could_mean(name, entry.full_name))
            return &entry;
    }
    return nullptr;
}

std::string listed_name(FriendEntry const& entry)
{
    return std::string(unicode::trim(entry.display_name.value_or(entry.full_name.value_or(""))));
}

std::optional<std::uint32_t> account_of(FriendEntry const& entry)
{
    auto const* account = std::get_if<FriendIdentity::Account>(&entry.identity.value);
    return account ? std::optional(account->id) : std::nullopt;
}

std::optional<ToonHandle> toon_of(FriendEntry const& entry)
{
    auto const* character = std::get_if<FriendIdentity::Character>(&entry.identity.value);
    if (!character)
        return std::nullopt;
    auto const region =
        std::in_range<std::uint8_t>(character->region) ? static_cast<std::uint8_t>(character->region) : fallback_region;
    return ToonHandle{region, character->program_id, character->realm, character->id};
}

std::optional<std::uint32_t> friend_presence_id(FriendEntry const& entry, PresenceStore const& presence)
{
    auto const toon = toon_of(entry);
    auto const found =
        toon ? presence.presence_id_for_toon(*toon) : presence.presence_id_for_primary(*account_of(entry));
    return !found && entry.profile ? presence.presence_id_for_pair(*entry.profile) : found;
}

FriendsSnapshot friends_snapshot(Friends const& friends, PresenceStore const& presence, Portraits const& portraits)
{
    std::map<std::string, FriendSnapshotEntry> by_lower_name;
    for (auto const& [identity, entry] : friends) {
        auto const shown = snapshot_entry(entry, presence, portraits);
        if (shown.name.empty())
            continue;
        if (auto const [kept, is_new] = by_lower_name.try_emplace(unicode::to_lower(shown.name), shown); !is_new)
            fill_in_from_namesake(kept->second, shown);
    }

    FriendsSnapshot snapshot;
    for (auto& [name, shown] : by_lower_name)
        snapshot.friends.push_back(std::move(shown));
    return snapshot;
}

} // namespace sc2::chat
