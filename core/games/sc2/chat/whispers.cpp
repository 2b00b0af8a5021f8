#include "core/games/sc2/chat/whispers.h"

#include "core/battle_tag.h"
#include "core/games/sc2/chat/link.h"
#include "core/games/sc2/native/records/error_codes.h"
#include "core/games/sc2/native/requests.h"
#include "core/safe_text.h"
#include "system/strings.h"
#include "system/unicode.h"

namespace sc2::chat {
namespace {

constexpr auto longest_wait_for_addressee = 10s;

CoreResult<Bytes> encode_whisper(std::uint32_t presence_id, std::string_view body)
{
    return native::encode_chat_whisper({WhisperTarget::MemberId{presence_id}}, body);
}

/// A body that can never be sent is refused now, not after its addressee has been found.
CoreResult<> check_body(std::string_view body)
{
    if (body.empty())
        return fail(CoreError::Native, "whisper body cannot be empty");
    TRY(encode_whisper(0, body));
    return {};
}

std::string plain_name(std::string_view name)
{
    return strings::ascii_lower(strip_discriminator(safe_text(name)));
}

/// Nobody, if several bear the name.
std::optional<std::uint32_t> member_named(Channels const& channels, std::string_view name)
{
    auto const wanted = strings::ascii_lower(name);
    std::set<std::uint32_t> bearers;
    for (auto const& [index, slot] : channels.slots())
        for (auto const& [handle, member] : slot.members)
            if (member.presence_id && member.display_name && plain_name(*member.display_name) == wanted)
                bearers.insert(*member.presence_id);
    return bearers.size() == 1 ? std::optional(*bearers.begin()) : std::nullopt;
}

/// By a character's whole name, with its number.
std::optional<std::uint32_t> member_called(Channels const& channels, std::string const& toon_name)
{
    for (auto const& [index, slot] : channels.slots())
        for (auto const& [handle, member] : slot.members)
            if (member.presence_id && member.display_name == toon_name)
                return member.presence_id;
    return std::nullopt;
}

} // namespace

Whispers::SentWhisper Whispers::SentWhisper::to(std::string_view peer, std::string_view body)
{
    return {plain_name(peer), std::string(body), std::string(peer)};
}

CoreResult<> Whispers::whisper(WhisperTarget const& target, std::string_view peer, std::string_view text)
{
    PendingWhisper whisper{std::string(peer), std::string(unicode::trim(text)), link_.clock.now()};
    TRY(check_body(whisper.body));

    if (auto const* member = target.get_if<WhisperTarget::MemberId>())
        return send(member->id, whisper);
    if (auto const* account = target.get_if<WhisperTarget::AccountId>())
        whisper.account = account->id;
    else if (auto const* toon = target.get_if<WhisperTarget::Toon>())
        whisper.toon = toon->handle;
    else if (auto const* toon_name = target.get_if<WhisperTarget::ToonName>())
        whisper.toon_name = toon_name->name;
    else if (auto const* name = target.get_if<WhisperTarget::Name>())
        whisper.name = name->name;
    else
        return fail(CoreError::Native, "WC3 whisper target cannot be used on StarCraft II");

    consult_friends(whisper);
    consult_correspondents(whisper);
    if (auto const presence_id = presence_id_of(whisper))
        return send(*presence_id, whisper);
    return park(std::move(whisper));
}

void Whispers::on_whisper(ChatWhisper const& whisper)
{
    correspondents_[plain_name(whisper.peer.name)] = whisper.peer;
    report(whisper, false);
}

/// The echo of a whisper that we didn't send comes from the same account's game.
void Whispers::on_echo(ChatWhisper const& echo)
{
    correspondents_[plain_name(echo.peer.name)] = echo.peer;
    auto const now = link_.clock.now();
    auto const has_same_body = [&](SentWhisper const& sent) { return sent.body == echo.body; };
    if (auto sent = sent_.claim(SentWhisper::to(echo.peer.name, echo.body), now))
        addressed_as_[echo.peer] = std::move(sent->addressed);
    // Friends are listed under other names than their characters'. The same words alone don't prove who is who.
    else if (!sent_.claim_if(has_same_body, now))
        report(echo, true);
}

void Whispers::report(ChatWhisper const& whisper, bool outgoing)
{
    link_.report(Whisper{std::string(strip_discriminator(safe_text(whisper.peer.name))), safe_text(whisper.body),
                         outgoing,
                         Whisper::Correspondent{name_for(whisper.peer), {WhisperTarget::ToonName{whisper.peer}}}});
}

std::string Whispers::name_for(ToonFullName const& toon) const
{
    if (auto const addressed = addressed_as_.find(toon); addressed != addressed_as_.end())
        return addressed->second;
    // The list has no character's name for some friends, but they may be seen in a channel.
    auto const present = member_called(channels_, safe_text(toon.name));
    for (auto const& [identity, entry] : people_.friends()) {
        bool const plays_it =
            entry.toon_name == toon || (present && present == friend_presence_id(entry, people_.presence()));
        if (plays_it && !listed_name(entry).empty())
            return listed_name(entry);
    }
    return safe_text(toon.name);
}

CoreResult<> Whispers::complete(NativeRecord const& record)
{
    for (auto& whisper : pending_)
        consult_friends(whisper);
    if (auto const* answer = std::get_if<ToonNameResolved>(&record))
        on_name_resolved(*answer);
    if (pending_.empty())
        return {};
    TRY(ask_for_what_is_missing());
    return deliver_or_expire();
}

CoreResult<> Whispers::park(PendingWhisper whisper)
{
    pending_.push_back(whisper);
    if (whisper.toon)
        TRY(ask_for_presence(*whisper.toon));
    else if (whisper.toon_name)
        TRY(ask_for_handle(*whisper.toon_name));
    if (whisper.account)
        TRY(ask_for_toons(*whisper.account));
    return {};
}

CoreResult<> Whispers::send(std::uint32_t presence_id, PendingWhisper const& whisper)
{
    auto request = TRY(encode_whisper(presence_id, whisper.body));
    sent_.expect(SentWhisper::to(whisper.peer, whisper.body), link_.clock.now());
    TRY(link_.send(std::move(request)));
    link_.report(Whisper{whisper.peer, whisper.body, true});
    return {};
}

void Whispers::consult_friends(PendingWhisper& whisper) const
{
    if (whisper.toon_name)
        return;
    if (whisper.name && !whisper.account && !whisper.toon) {
        if (auto const* entry = friend_named(people_.friends(), *whisper.name)) {
            whisper.account = account_of(*entry);
            whisper.toon = toon_of(*entry);
        }
    }
    if (auto const* entry = whisper.account ? friend_with_account(people_.friends(), *whisper.account) : nullptr) {
        whisper.profile = entry->profile;
        whisper.toon_name = entry->toon_name;
    }
}

/// A name with a discriminator matches nobody here: it may mean another of that name.
void Whispers::consult_correspondents(PendingWhisper& whisper) const
{
    if (!whisper.name || whisper.account || whisper.toon)
        return;
    if (auto const found = correspondents_.find(strings::ascii_lower(*whisper.name)); found != correspondents_.end())
        whisper.toon_name = found->second;
}

std::optional<std::uint32_t> Whispers::presence_id_of(PendingWhisper const& whisper) const
{
    auto const& presence = people_.presence();
    std::optional<std::uint32_t> found;
    if (whisper.account)
        found = presence.presence_id_for_primary(*whisper.account);
    if (!found && whisper.profile)
        found = presence.presence_id_for_pair(*whisper.profile);
    if (!found && whisper.toon)
        found = presence.presence_id_for_toon(*whisper.toon);
    if (whisper.name && !whisper.account && !whisper.toon_name && !whisper.toon)
        found = member_named(channels_, *whisper.name);
    return found;
}

void Whispers::on_name_resolved(ToonNameResolved const& answer)
{
    name_resolutions_sent_.erase(answer.name);
    if (answer.result != 0 || !answer.handle)
        return give_up_on(answer.name, battlenet_error_text(answer.result));
    for (auto& whisper : pending_) {
        if (whisper.toon_name == answer.name)
            whisper.toon = answer.handle;
    }
}

void Whispers::give_up_on(ToonFullName const& name, std::string const& error)
{
    for (auto& whisper : std::exchange(pending_, {})) {
        if (whisper.toon_name == name)
            link_.report(WhisperFailed{std::move(whisper.peer), error, std::move(whisper.body)});
        else
            pending_.push_back(std::move(whisper));
    }
}

CoreResult<> Whispers::deliver_or_expire()
{
    CoreResult<> sent;
    for (auto& whisper : std::exchange(pending_, {})) {
        auto const presence_id = presence_id_of(whisper);
        if (link_.clock.now() - whisper.queued_at >= longest_wait_for_addressee)
            link_.report(WhisperFailed{std::move(whisper.peer), "Battle.net identity could not be resolved",
                                       std::move(whisper.body)});
        else if (presence_id && sent)
            sent = send(*presence_id, whisper);
        else
            pending_.push_back(std::move(whisper));
    }
    return sent;
}

std::vector<Undelivered::Whisper> Whispers::undelivered(Instant last_record) const
{
    std::vector<Undelivered::Whisper> whispers;
    for (auto& sent : sent_.outstanding(last_record))
        whispers.push_back({std::move(sent.addressed), std::move(sent.body)});
    for (auto const& waiting : pending_)
        whispers.push_back({waiting.peer, waiting.body});
    return whispers;
}

CoreResult<> Whispers::ask_for_what_is_missing()
{
    std::set<std::uint32_t> accounts;
    std::set<ToonFullName> names;
    std::set<ToonHandle> toons;
    for (auto const& whisper : pending_) {
        if (whisper.toon)
            toons.insert(*whisper.toon);
        else if (whisper.toon_name)
            names.insert(*whisper.toon_name);
        else if (whisper.account)
            accounts.insert(*whisper.account);
    }

    for (auto const account : accounts)
        TRY(ask_for_toons(account));
    for (auto const& name : names)
        TRY(ask_for_handle(name));
    for (auto const& toon : toons)
        TRY(ask_for_presence(toon));
    return {};
}

CoreResult<> Whispers::ask_for_toons(std::uint32_t account)
{
    if (!friend_toons_sent_.insert(account).second)
        return {};
    return link_.send(native::encode_toons_of_friends_request(link_.protocol(), account));
}

/// A name that no character can bear costs its whispers, not the session.
CoreResult<> Whispers::ask_for_handle(ToonFullName const& name)
{
    if (name_resolutions_sent_.contains(name))
        return {};
    auto request = native::encode_resolve_toon_name(link_.protocol(), name);
    if (!request) {
        give_up_on(name, request.error().detail());
        return {};
    }
    name_resolutions_sent_.insert(name);
    return link_.send(std::move(request));
}

CoreResult<> Whispers::ask_for_presence(ToonHandle const& toon)
{
    if (!presence_sent_.insert(toon).second)
        return {};
    return link_.send(native::encode_temporary_presence(link_.protocol(), {&toon, 1}));
}

} // namespace sc2::chat
