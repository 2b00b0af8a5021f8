/*
 * Gathers what records say about other people and applies it to channel members, whisper partners
 * and the friends list. offer_record takes records in, and note_character ties a character name to
 * a friend in players_, which the name lookups then read. refresh_slot and look_after_friends
 * queue missing portraits, and send_due_profile_reads later sends the reads that are due. Changes
 * that may alter the friends snapshot set friends_may_differ_, which stays set until it is taken.
 */
#include "core/games/sc2/chat/people.h"

#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/requests.h"
#include "core/safe_text.h"

#include <algorithm>

namespace sc2::chat {
namespace {

/// Returns whether the value changed.
template <class T>
bool update(T& kept, T fresh)
{
    if (kept == fresh)
        return false;
    kept = std::move(fresh);
    return true;
}

} // namespace

void People::offer_record(NativeRecord const& record)
{
    if (auto const* update = std::get_if<PresenceUpdate>(&record)) {
        friends_may_differ_ |= on_presence_update(*update);
    } else if (auto const* answer = std::get_if<ProfileReadResponse>(&record)) {
        friends_may_differ_ |= portraits_.on_answer(*answer);
    } else if (auto const* fields = std::get_if<PresenceFields>(&record)) {
        presence_.register_fields(*fields);
    } else if (auto const* page = std::get_if<FriendsPage>(&record)) {
        apply_friend_updates(friends_, *page);
        // A character that belonged to no friend may belong to one on this page, so earlier
        // verdicts no longer hold.
        strangers_.clear();
    } else if (auto const* toons = std::get_if<FriendToonPage>(&record)) {
        on_friend_toons(*toons);
    } else if (auto const* toon_name = std::get_if<ToonNameResolved>(&record)) {
        on_toon_name(*toon_name);
    }
}

void People::on_friend_toons(FriendToonPage const& page)
{
    // The page goes in first because note_character looks the account up in friends_ and drops
    // names that match no friend.
    apply_friend_toons(friends_, page);
    for (auto const& toon : page.entries)
        if (toon.program_id == starcraft_2)
            note_character(toon.toon_name, {WhisperTarget::AccountId{toon.account_id}});
}

// Tries the toon handle first, then the account that presence links to it. If neither leads to a
// friend, or the answer has no handle, the name becomes a stranger's. Either way is_settled is
// true for it afterwards.
void People::on_toon_name(ToonNameResolved const& answer)
{
    if (answer.handle) {
        note_character(answer.name, {WhisperTarget::Toon{*answer.handle}});
        auto const presence_id = presence_.presence_id_for_toon(*answer.handle);
        if (auto const account = presence_id ? presence_.view_of(*presence_id).primary_id : std::nullopt)
            note_character(answer.name, {WhisperTarget::AccountId{*account}});
    }
    if (!players_.contains(answer.name))
        strangers_.insert(answer.name);
}

void People::note_character(ToonFullName const& name, WhisperTarget const& player)
{
    auto const* const known = find_friend(friends_, player);
    // Only friends get into players_, and the first match for a name stays, since emplace doesn't
    // overwrite. A repeated match therefore returns here without flagging a change.
    if (!known || !players_.emplace(name, player).second)
        return;
    auto& entry = friends_.at(known->identity);
    // A character name that the friend already has is kept.
    entry.toon_name = entry.toon_name.value_or(name);
    friends_may_differ_ = true;
}

WhisperTarget People::player_of(ToonFullName const& name) const
{
    auto const player = players_.find(name);
    if (player == players_.end())
        return {WhisperTarget::ToonName{name}};
    // A former friend is still in players_ but has no entry any more, so the stored account or
    // toon is returned as it is.
    auto const* const entry = find_friend(friends_, player->second);
    return entry ? identity_of(*entry, friends_) : player->second;
}

bool People::is_settled(ToonFullName const& name) const
{
    // As long as one friend's character is unknown, an unmatched name could be that friend's. With
    // no friends at all, all_of is true and every name is settled.
    return players_.contains(name) || strangers_.contains(name) ||
           std::ranges::all_of(friends_, [](auto const& entry) { return entry.second.toon_name.has_value(); });
}

Whisper::Correspondent People::correspondent(WhisperTarget const& person, std::string_view otherwise) const
{
    // A friend whose listed name is empty is treated like someone unknown, so the result doesn't
    // end up without a name. The person is passed through unchanged in both cases.
    if (auto const* const entry = find_friend(friends_, person); entry && !listed_name(*entry).empty())
        return {listed_name(*entry), person};
    auto const* const toon = person.get_if<WhisperTarget::ToonName>();
    return {toon ? safe_text(toon->name.name) : std::string(otherwise), person};
}

void People::report(std::vector<Sc2ChatEvent> comings_and_goings)
{
    for (auto& event : comings_and_goings) {
        // Matching comes before the event is moved out, so the report already names the friend. A
        // member without a presence id is reported unmatched.
        if (auto* const joined = std::get_if<MemberJoined>(&event); joined && joined->member.presence_id)
            settle(joined->member, presence_.view_of(*joined->member.presence_id));
        link_.report(std::move(event));
    }
}

bool People::settle(MemberEntry& member, PresenceView const& seen)
{
    // Only a person still known by character name can be matched. One already tied to an account
    // or toon is left alone.
    auto const* const character = member.person ? member.person->get_if<WhisperTarget::ToonName>() : nullptr;
    if (!character)
        return false;
    if (seen.primary_id)
        note_character(character->name, {WhisperTarget::AccountId{*seen.primary_id}});
    if (seen.toon)
        note_character(character->name, {WhisperTarget::Toon{*seen.toon}});
    // The result is wrapped in an optional because update deduces a single type from both
    // arguments.
    return players_.contains(character->name) && update(member.person, std::optional(player_of(character->name)));
}

bool People::refresh_slot(ChannelSlot& slot)
{
    bool changed = false;
    // The |= runs the call for each member even after a change was found, where || would skip the
    // rest. Without a presence id, a member can only be matched by a name already in players_.
    for (auto& [handle, member] : slot.members)
        changed |= member.presence_id ? refresh_member(member) : settle(member, {});
    return changed;
}

CoreResult<> People::look_after_friends()
{
    for (auto const& [identity, entry] : friends_) {
        if (entry.profile)
            portraits_.want_portrait(*entry.profile);
        auto const account = account_of(entry);
        // The insert comes last, so an account is marked as requested only when a request is about
        // to go out. Later calls then don't ask for it again.
        if (account && !entry.toon_name && friend_accounts_requested_.insert(*account).second)
            TRY(link_.send(native::encode_toons_of_friends_request(link_.protocol(), *account)));
    }
    return {};
}

CoreResult<> People::send_due_profile_reads()
{
    auto const& protocol = link_.protocol();
    for (auto const& read : portraits_.take_due_reads(link_.clock.now()))
        TRY(link_.send(native::encode_profile_read(read.request_id, read.address, protocol.profile_read_path())));
    return {};
}

FriendsSnapshot People::friends_snapshot() const
{
    return chat::friends_snapshot(friends_, presence_, portraits_);
}

/// An invalid update is ignored, because a later one will replace it.
bool People::on_presence_update(PresenceUpdate const& update)
{
    auto const kinds = [&] {
        return std::pair(presence_.view_of(update.local_presence_id).view_kind,
                         presence_.view_of(update.master_presence_id).view_kind);
    };
    // Has to be read before apply_update, or the comparison below would see the new kinds on both
    // sides.
    auto const before = kinds();
    auto const view = presence_.apply_update(update);
    return (view && view->primary_id) || kinds() != before;
}

bool People::refresh_member(Member& member)
{
    // The view, and the portrait taken from it, belong to the id that the member has at the start.
    // If a later id replaces it below, the next refresh reads the view of that one.
    auto view = presence_.view_of(*member.presence_id);
    if (!view.halves_word && view.id_pair)
        portraits_.want_portrait(*view.id_pair);
    auto const portrait =
        view.halves_word ? PortraitRef::from_word(*view.halves_word) : portraits_.portrait_at(view.id_pair);
    auto const latest_id = presence_.latest_presence_id(*member.presence_id);

    bool changed = latest_id && update(member.presence_id, latest_id);
    changed |= settle(member, view);
    changed |= update(member.presence_detail, portrait);
    changed |= update(member.presence, view.view_kind);
    changed |= update(member.clan_tag, std::move(view.text_value));
    return changed;
}

} // namespace sc2::chat
