/*
 * Maintains the friends as a map by identity and derives the sorted friends list from it. Pages of
 * updates and of characters change the map, and a missing field leaves the known value alone.
 * Lookups and the snapshot only read it. `are_one_person` decides for both `identity_of` and
 * `friends_snapshot` whether two entries are the same friend, and both go through the map in order
 * and prefer the earlier entry. Changing one without the other would let whispers and the list
 * disagree on a friend's identity.
 */
#include "core/games/sc2/chat/friends.h"

#include "core/battle_tag.h"
#include "core/games/sc2/chat/portraits.h"
#include "core/games/sc2/native/presence.h"
#include "core/safe_text.h"
#include "system/find.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>
#include <utility>

namespace sc2::chat {
namespace {

/// Used if a friend's region doesn't fit into the byte of a `ToonHandle`.
constexpr std::uint8_t fallback_region = 1;

// An absent value means that nothing was said about the field, so an update can replace a value
// but can't clear it.
template <class T>
void take_if_given(std::optional<T>& kept, std::optional<T> const& given)
{
    if (given)
        kept = given;
}

/// Leaves the character's name unchanged, because whispers are addressed by it.
FriendEntry with_safe_texts(FriendEntry entry)
{
    for (auto* const text : {&entry.display_name, &entry.full_name, &entry.note})
        *text = safe_optional_text(*text);
    return entry;
}

// The identity isn't merged, because it is the key under which the entry was found.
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
    // Three forms are compared: the whole trimmed name, the name without its discriminator, and
    // its first word. "November Terra" thus matches "november" but not "Terra". A blank name has
    // no words, so `front` needs the check for emptiness.
    auto const is_name = [name](std::string_view form) { return strings::equal_ignoring_ascii_case(form, name); };
    auto const whole = unicode::trim(*known_name);
    auto const words = unicode::split_white_space(whole);
    return is_name(whole) || is_name(strip_discriminator(whole)) || (!words.empty() && is_name(words.front()));
}

WhisperTarget own_identity(FriendEntry const& entry)
{
    if (auto const toon = toon_of(entry))
        return {WhisperTarget::Toon{*toon}};
    // Without a character the identity must be an account, otherwise this would dereference an
    // empty optional.
    return {WhisperTarget::AccountId{*account_of(entry)}};
}

// Both the sort key of the list and the name that `are_one_person` compares, so duplicates end up
// under one key.
std::string row_name(FriendEntry const& entry)
{
    return unicode::to_lower(listed_name(entry));
}

/// An account and its character may be listed as two friends. The same name alone is no proof, since names aren't
/// unique.
bool are_one_person(FriendEntry const& entry, FriendEntry const& other)
{
    if (entry.identity == other.identity)
        return true;
    bool const are_two_accounts = account_of(entry) && account_of(other);
    // Two account ids are two people, whatever else agrees. The profile must be present, because
    // two absent profiles compare equal and would merge friends who merely share a name.
    return !are_two_accounts && entry.profile && entry.profile == other.profile && row_name(entry) == row_name(other);
}

FriendSnapshotEntry snapshot_entry(FriendEntry const& entry, PresenceStore const& presence, Portraits const& portraits)
{
    auto const presence_id = friend_presence_id(entry, presence);
    // A friend without a presence id is shown as offline.
    return {
        .name = listed_name(entry),
        .full_name = entry.full_name,
        .note = entry.note,
        .portrait = portraits.portrait_at(entry.profile),
        .presence = presence_id ? presence.view_of(*presence_id).view_kind : PresenceKind::Offline,
        .target = own_identity(entry),
        .toon_name = entry.toon_name,
    };
}

// Unknown counts as not present, so a duplicate that is known to be online can replace it.
bool is_present(FriendSnapshotEntry const& entry)
{
    return entry.presence != PresenceKind::Offline && entry.presence != PresenceKind::Unknown;
}

// The first entry's values win and the duplicate only fills gaps. Name, full name, note and target
// stay those of the first entry.
void fill_in_from_duplicate(FriendSnapshotEntry& kept, FriendSnapshotEntry const& duplicate)
{
    if (!kept.portrait)
        kept.portrait = duplicate.portrait;
    if (!is_present(kept) && is_present(duplicate))
        kept.presence = duplicate.presence;
    if (!kept.toon_name)
        kept.toon_name = duplicate.toon_name;
}

} // namespace

void apply_friend_updates(Friends& friends, FriendsPage const& page)
{
    for (auto const& [operation, told] : page.updates) {
        auto const entry = with_safe_texts(told);
        // Removing an unknown identity does nothing. Every other operation adds an unknown friend
        // or merges into a known one, so a modification can also create an entry.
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
        // Only friends listed by account can match here; characters of other programs are skipped.
        if (toon.program_id != starcraft_2 || found == friends.end())
            continue;
        take_if_given(found->second.profile, toon.profile);
        // Unlike the profile, the name is overwritten by every matching entry, so the last one on
        // the page counts.
        found->second.toon_name = toon.toon_name;
    }
}

FriendEntry const* find_friend(Friends const& friends, WhisperTarget const& target)
{
    if (auto const* const account = target.get_if<WhisperTarget::AccountId>())
        return find_value(friends, FriendIdentity{FriendIdentity::Account{account->id}});
    auto const* const toon = target.get_if<WhisperTarget::Toon>();
    if (!toon)
        return nullptr;
    // The two types order their fields differently: region comes first in the handle, but second
    // in `Character`.
    auto const& [region, program_id, realm, id] = toon->handle;
    return find_value(friends, FriendIdentity{FriendIdentity::Character{program_id, region, realm, id}});
}

bool could_mean(std::string_view name, FriendEntry const& entry)
{
    return could_mean(name, entry.display_name) || could_mean(name, entry.full_name);
}

WhisperTarget identity_of(FriendEntry const& entry, Friends const& friends)
{
    auto const is_the_same = [&](auto const& other) { return are_one_person(other.second, entry); };
    auto const shown = std::ranges::find_if(friends, is_the_same);
    // An entry that is missing from `friends` stands for itself.
    return own_identity(shown == friends.end() ? entry : shown->second);
}

std::string listed_name(FriendEntry const& entry)
{
    // The full name is used only if there is no display name at all. A display name of blanks
    // gives an empty result, and the friend isn't listed.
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
    // A region of 300 doesn't fit into a byte and becomes 1.
    auto const region =
        std::in_range<std::uint8_t>(character->region) ? static_cast<std::uint8_t>(character->region) : fallback_region;
    return ToonHandle{region, character->program_id, character->realm, character->id};
}

std::optional<std::uint32_t> friend_presence_id(FriendEntry const& entry, PresenceStore const& presence)
{
    auto const toon = toon_of(entry);
    // The identity is looked up first; the profile is tried only if that finds nothing.
    auto const found =
        toon ? presence.presence_id_for_toon(*toon) : presence.presence_id_for_primary(*account_of(entry));
    return !found && entry.profile ? presence.presence_id_for_pair(*entry.profile) : found;
}

FriendsSnapshot friends_snapshot(Friends const& friends, PresenceStore const& presence, Portraits const& portraits)
{
    // Refers to the entry in `friends`, which outlives the rows and doesn't change meanwhile.
    struct Row {
        FriendEntry const& entry;
        FriendSnapshotEntry shown;
    };
    // Entries with equal keys keep their order of insertion, so friends with the same name follow
    // the order of their identities.
    std::multimap<std::string, Row> rows;
    for (auto const& [identity, entry] : friends) {
        auto shown = snapshot_entry(entry, presence, portraits);
        if (shown.name.empty())
            continue;
        auto const name = row_name(entry);
        auto const [first, last] = rows.equal_range(name);
        // Only rows with the same lowercase name are compared, which is enough because
        // `are_one_person` requires equal names for different identities.
        auto const row = std::find_if(first, last, [&](auto& row) { return are_one_person(row.second.entry, entry); });
        if (row == last)
            rows.emplace(name, Row{entry, std::move(shown)});
        else
            fill_in_from_duplicate(row->second.shown, shown);
    }

    FriendsSnapshot snapshot;
    for (auto& [name, row] : rows)
        snapshot.friends.push_back(std::move(row.shown));
    return snapshot;
}

} // namespace sc2::chat
