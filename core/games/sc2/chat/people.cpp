#include "core/games/sc2/chat/people.h"

#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/requests.h"

namespace sc2::chat {
namespace {

/// True if that was a change.
template <class T>
bool update(T& kept, T fresh)
{
    if (kept == fresh)
        return false;
    kept = std::move(fresh);
    return true;
}

} // namespace

bool People::offer_record(NativeRecord const& record)
{
    if (auto const* update = std::get_if<PresenceUpdate>(&record))
        return on_presence_update(*update);
    if (auto const* answer = std::get_if<ProfileReadResponse>(&record))
        return portraits_.on_answer(*answer);

    if (auto const* fields = std::get_if<PresenceFields>(&record))
        presence_.register_fields(*fields);
    else if (auto const* page = std::get_if<FriendsPage>(&record))
        apply_friend_updates(friends_, *page);
    else if (auto const* toons = std::get_if<FriendToonPage>(&record))
        apply_friend_toons(friends_, *toons);
    return false;
}

bool People::refresh_slot(ChannelSlot& slot)
{
    bool changed = false;
    for (auto& [handle, member] : slot.members) {
        if (member.presence_id)
            changed |= refresh_member(member);
    }
    return changed;
}

CoreResult<> People::look_after_friends()
{
    for (auto const& [identity, entry] : friends_) {
        if (entry.profile)
            portraits_.want_portrait(*entry.profile);
        auto const account = account_of(entry);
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

/// An update that makes no sense is dropped: the next one will do.
bool People::on_presence_update(PresenceUpdate const& update)
{
    auto const kinds = [&] {
        return std::pair(presence_.view_of(update.local_presence_id).view_kind,
                         presence_.view_of(update.master_presence_id).view_kind);
    };
    auto const before = kinds();
    auto const view = presence_.apply_update(update);
    return (view && view->primary_id) || kinds() != before;
}

bool People::refresh_member(Member& member)
{
    auto view = presence_.view_of(*member.presence_id);
    if (!view.halves_word && view.id_pair)
        portraits_.want_portrait(*view.id_pair);
    auto const portrait =
        view.halves_word ? PortraitRef::from_word(*view.halves_word) : portraits_.portrait_at(view.id_pair);
    auto const latest_id = presence_.latest_presence_id(*member.presence_id);

    bool changed = latest_id && update(member.presence_id, latest_id);
    changed |= update(member.presence_detail, portrait);
    changed |= update(member.presence, view.view_kind);
    changed |= update(member.clan_tag, std::move(view.text_value));
    return changed;
}

} // namespace sc2::chat
