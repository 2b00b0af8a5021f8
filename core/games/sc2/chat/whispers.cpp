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

/// How long a whisper waits until its addressee or sender is identified.
constexpr auto longest_wait = 10s;

CoreResult<Bytes> encode_whisper(std::uint32_t presence_id, std::string_view body)
{
    return native::encode_chat_whisper({WhisperTarget::MemberId{presence_id}}, body);
}

/// Refuses an invalid body at once, not after the addressee has been found.
CoreResult<> check_body(std::string_view body)
{
    if (body.empty())
        return fail(CoreError::Native, "whisper body cannot be empty");
    TRY(encode_whisper(0, body));
    return {};
}

WhisperFailed failure_of(Undelivered::Whisper whisper, std::string const& reason)
{
    return {std::move(whisper.peer), reason, std::move(whisper.text), whisper.conversation};
}

bool is_strangers(WhisperTarget const& person)
{
    return person.get_if<WhisperTarget::ToonName>() != nullptr;
}

} // namespace

// Sent whispers

CoreResult<> Whispers::whisper(Undelivered::Whisper whisper)
{
    whisper.text = unicode::trim(whisper.text);
    TRY(check_body(whisper.text));
    if (whisper.target.get_if<WhisperTarget::Wc3Account>())
        return fail(CoreError::Native, "WC3 whisper target cannot be used on StarCraft II");

    PendingWhisper pending{whisper, link_.clock.now(), whisper.target, {}};
    if (auto const* const name = whisper.target.get_if<WhisperTarget::Name>())
        pending.person = person_named(name->name).value_or(whisper.target);
    if (auto const* const character = whisper.target.get_if<WhisperTarget::ToonName>())
        pending.person = people_.player_of(character->name);
    if (auto const presence_id = presence_id_of(pending))
        return send(*presence_id, pending);
    pending_.push_back(pending);
    return ask_about(pending);
}

CoreResult<> Whispers::send(std::uint32_t presence_id, PendingWhisper const& pending)
{
    auto const& whisper = pending.whisper;
    auto request = TRY(encode_whisper(presence_id, whisper.text));
    sent_.expect({whisper, pending.person}, link_.clock.now());
    TRY(link_.send(std::move(request)));
    link_.report(Whisper{whisper.peer, whisper.text, true, people_.correspondent(pending.person, whisper.peer),
                         whisper.conversation});
    return {};
}

void Whispers::on_refusal(std::string const& reason)
{
    if (auto refused = sent_.claim_refused(link_.clock.now()))
        link_.report(failure_of(std::move(refused->whisper), reason));
    else
        link_.report(WordsRefused{"A whisper was not delivered: " + reason});
}

std::vector<Undelivered::Whisper> Whispers::undelivered(Instant last_record) const
{
    std::vector<Undelivered::Whisper> whispers;
    for (auto& sent : sent_.outstanding(last_record))
        whispers.push_back(std::move(sent.whisper));
    for (auto const& waiting : pending_)
        whispers.push_back(waiting.whisper);
    return whispers;
}

// Received whispers

void Whispers::on_whisper(ChatWhisper const& whisper)
{
    heard_.push_back({whisper, false, link_.clock.now(), {}});
}

void Whispers::on_echo(ChatWhisper const& echo)
{
    auto const player = people_.player_of(echo.peer);
    bool const is_settled = people_.is_settled(echo.peer);
    auto const is_copied = [&](SentWhisper const& sent) {
        return sent.whisper.text == echo.body && (sent.person == player || (!is_settled && !is_strangers(sent.person)));
    };
    auto const now = link_.clock.now();
    heard_.push_back({echo, true, now, sent_.claim(is_copied, now)});
}

void Whispers::report_due()
{
    for (auto& heard : std::exchange(heard_, {})) {
        auto const& character = heard.whisper.peer;
        if (link_.clock.now() - heard.at >= longest_wait)
            untold_.insert(character);
        if (people_.is_settled(character) || untold_.contains(character))
            report(std::move(heard));
        else
            heard_.push_back(std::move(heard));
    }
}

Instant Whispers::next_due() const
{
    return heard_.empty() ? Instant::max() : heard_.front().at + longest_wait;
}

void Whispers::report_all_heard()
{
    for (auto& heard : std::exchange(heard_, {}))
        report(std::move(heard));
}

/// Reports the whisper, unless it is the copy of one that this session sent and already reported.
void Whispers::report(Heard heard)
{
    auto const& [character, body] = heard.whisper;
    auto const player = people_.player_of(character);
    if (heard.sent && (heard.sent->person == player || !people_.is_settled(character)))
        return;
    if (heard.sent)
        sent_.expect(*std::move(heard.sent), heard.at);
    std::string name(strip_discriminator(safe_text(character.name)));
    auto correspondent = people_.correspondent(player, name);
    link_.report(Whisper{std::move(name), safe_text(body), heard.outgoing, std::move(correspondent)});
}

// Lookups

CoreResult<> Whispers::complete(NativeRecord const& record)
{
    if (auto const* answer = std::get_if<ToonNameResolved>(&record))
        on_name_resolved(*answer);
    report_due();
    for (auto const& heard : heard_)
        TRY(ask_for_handle(heard.whisper.peer));
    if (pending_.empty())
        return {};
    for (auto& pending : pending_) {
        if (auto const* const name = pending.person.get_if<WhisperTarget::Name>())
            pending.person = person_named(name->name).value_or(pending.person);
    }
    for (auto const& pending : std::vector(pending_))
        TRY(ask_about(pending));
    return deliver_or_expire();
}

/// Returns nothing if several people have the name, because only the user knows which one is meant.
std::optional<WhisperTarget> Whispers::person_named(std::string_view name) const
{
    std::set<WhisperTarget> bearers;
    for (auto const& [identity, entry] : people_.friends()) {
        if (could_mean(name, entry))
            bearers.insert(identity_of(entry, people_.friends()));
    }
    for (auto const& [index, slot] : channels_.slots()) {
        for (auto const& [handle, member] : slot.members) {
            if (member.person && member.display_name &&
                strings::equal_ignoring_ascii_case(strip_discriminator(*member.display_name), name))
                bearers.insert(*member.person);
        }
    }
    return bearers.size() == 1 ? std::optional(*bearers.begin()) : std::nullopt;
}

std::optional<std::uint32_t> Whispers::presence_id_of(PendingWhisper const& whisper) const
{
    auto const& presence = people_.presence();
    std::optional<std::uint32_t> found;
    if (auto const* const entry = find_friend(people_.friends(), whisper.person))
        found = friend_presence_id(*entry, presence);
    else if (auto const* const account = whisper.person.get_if<WhisperTarget::AccountId>())
        found = presence.presence_id_for_primary(account->id);
    else if (auto const* const toon = whisper.person.get_if<WhisperTarget::Toon>())
        found = presence.presence_id_for_toon(toon->handle);
    if (!found && whisper.toon)
        found = presence.presence_id_for_toon(*whisper.toon);
    if (found)
        return found;

    for (auto const& [index, slot] : channels_.slots()) {
        for (auto const& [handle, member] : slot.members)
            if (member.person == whisper.person && member.presence_id)
                return member.presence_id;
    }
    return std::nullopt;
}

std::optional<ToonFullName> Whispers::character_of(PendingWhisper const& whisper) const
{
    if (auto const* const stranger = whisper.person.get_if<WhisperTarget::ToonName>())
        return stranger->name;
    auto const* const entry = find_friend(people_.friends(), whisper.person);
    return entry ? entry->toon_name : std::nullopt;
}

void Whispers::on_name_resolved(ToonNameResolved const& answer)
{
    name_resolutions_sent_.erase(answer.name);
    untold_.erase(answer.name);
    if (answer.result != 0 || !answer.handle)
        return give_up_on(answer.name, battlenet_error_text(answer.result));
    for (auto& whisper : pending_) {
        if (character_of(whisper) == answer.name)
            whisper.toon = answer.handle;
    }
}

void Whispers::give_up_on(ToonFullName const& name, std::string const& error)
{
    for (auto& pending : std::exchange(pending_, {})) {
        if (character_of(pending) == name)
            link_.report(failure_of(std::move(pending.whisper), error));
        else
            pending_.push_back(std::move(pending));
    }
}

CoreResult<> Whispers::deliver_or_expire()
{
    CoreResult<> sent;
    for (auto& pending : std::exchange(pending_, {})) {
        auto const presence_id = presence_id_of(pending);
        if (link_.clock.now() - pending.queued_at >= longest_wait) {
            link_.report(failure_of(std::move(pending.whisper), "Battle.net identity could not be resolved"));
            // The next whisper repeats the lookups, since one may have failed.
            friend_toons_sent_.clear();
            name_resolutions_sent_.clear();
            presence_sent_.clear();
        } else if (presence_id && sent) {
            sent = send(*presence_id, pending);
        } else {
            pending_.push_back(std::move(pending));
        }
    }
    return sent;
}

CoreResult<> Whispers::ask_about(PendingWhisper const& whisper)
{
    auto const* const toon = whisper.person.get_if<WhisperTarget::Toon>();
    if (toon || whisper.toon)
        return ask_for_presence(toon ? toon->handle : *whisper.toon);
    if (auto const character = character_of(whisper))
        return ask_for_handle(*character);
    auto const* const account = whisper.person.get_if<WhisperTarget::AccountId>();
    return account ? ask_for_toons(account->id) : CoreResult<>();
}

CoreResult<> Whispers::ask_for_toons(std::uint32_t account)
{
    if (!friend_toons_sent_.insert(account).second)
        return {};
    return link_.send(native::encode_toons_of_friends_request(link_.protocol(), account));
}

/// If the name can't be encoded, only its whispers fail, not the session.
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
