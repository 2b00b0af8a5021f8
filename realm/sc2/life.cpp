/*
 * Makes the residents react to visitors and act among themselves. `notice` looks at each request
 * and plans a delayed reaction on the agenda, and the first sign-in also starts `pass_time`, which
 * plans its own next run while visitors remain. Planned actions hold pointers and references to
 * people and rooms, so the stage must keep these in place until the actions have run. Since things
 * can change during a delay, most reactions check their conditions again when they run.
 */
#include "realm/sc2/life.h"

#include "realm/sc2/directory.h"
#include "realm/small_talk.h"

#include <algorithm>

namespace realm {
namespace {

using sc2::PresenceKind;

constexpr auto typing_time = 1200ms;
constexpr auto reading_time = 2500ms;
constexpr auto event_interval = 5s;

/// Residents join a room until it has at least this many members.
constexpr std::size_t smallest_room = 4;

/// Delays after a visitor has signed in.
constexpr auto first_whisper_after = 15s;
constexpr auto club_invitation_after = 45s;
constexpr auto party_invitation_after = 90s;

// Stricter than being online: away, busy and in-game residents don't count.
bool is_at_keyboard(Person const& person)
{
    return person.presence == PresenceKind::Available;
}

} // namespace

Life::Life(Stage& stage, Clock const& clock) : Agenda(clock), stage_(stage)
{
    for (auto& person : stage.people()) {
        // Blocked residents are left out, so they don't speak, move or change presence here.
        // People added to the stage later, visitors included, aren't residents either.
        if (person.relation != Relation::Blocked)
            residents_.push_back(&person);
    }
}

void Life::notice(Visitor& visitor, ChatRequest const& request)
{
    auto& person = visitor.person();
    if (std::holds_alternative<request::SelectToon>(request)) {
        welcome(person);
    } else if (auto const* join = std::get_if<request::Join>(&request)) {
        // The key is copied because the request may be gone when the action runs. The join may
        // also have been refused, which `greet` finds out by checking the room.
        plan(typing_time, [this, &person, key = join->key] { greet(person, stage_.channel(key)); });
    } else if (auto const* status = std::get_if<request::PublishPartyStatus>(&request)) {
        // In a party the greeting waits for the published status rather than for the join. The
        // index is resolved now, because it has meaning only for this visitor and at this moment.
        if (auto* party = visitor.room_at(status->channel_index))
            plan(typing_time, [this, &person, party] { greet(person, *party); });
    } else if (auto const* line = std::get_if<request::Say>(&request)) {
        if (auto* room = visitor.room_at(line->channel_index))
            plan(typing_time, [this, &person, room, text = line->body] { answer_line(person, *room, text); });
    } else if (auto const* whisper = std::get_if<request::Whisper>(&request)) {
        // The filter finds the one resident with this id. A whisper to another visitor or to a
        // blocked resident gives null and plans nothing.
        if (auto* to = any_of(residents_who([&](auto& resident) { return resident.id == whisper->presence_id; })))
            plan(typing_time, [this, &person, to, text = whisper->body] { answer_whisper(person, *to, text); });
    }
}

// Reactions to visitors

void Life::welcome(Person& visitor)
{
    // The host is chosen when the delay ends, not when it is planned, so it is a friend who is
    // online at that time. If there is none, or the visitor has left, the action is dropped
    // without another try.
    auto const by_a_friend = [this, &visitor](Duration delay, auto action) {
        plan(delay, [this, &visitor, action] {
            auto* host = any_of(residents_who([](auto& person) { return person.is_friend() && person.is_online(); }));
            if (host && visitor.is_online())
                action(*host);
        });
    };
    by_a_friend(first_whisper_after, [this, &visitor](Person& host) {
        stage_.whisper(host, visitor, "good to see you back! up for a game later?");
    });
    by_a_friend(club_invitation_after, [this, &visitor](Person&) {
        // Checked after the delay, since the visitor may have joined the group in the meantime.
        if (!visitor.clubs.contains(club_id::war_council))
            stage_.invite_to_club(visitor, club_id::war_council);
    });
    by_a_friend(party_invitation_after, [this, &visitor](Person& host) {
        // A party to which the visitor is merely invited counts too, so invitations don't pile up.
        if (std::ranges::none_of(stage_.rooms_of(visitor), &Room::is_party))
            stage_.invite_to_party(host, visitor);
    });

    // The flag keeps a single chain of events going however many visitors sign in. `pass_time`
    // clears it when the last one has left, so that the next sign-in can start it again.
    if (!std::exchange(is_time_passing_, true))
        plan(reading_time, [this] { pass_time(); });
}

/// If no resident in the room is available, another one joins to greet the visitor, except in parties.
void Life::greet(Person& visitor, Room& room)
{
    if (!room.holds(visitor))
        return;
    // Someone already listening is preferred, so an outsider is brought in only if a channel has
    // nobody available. In a party without a possible greeter, nothing is said.
    auto* greeter = any_of(listeners_in(room));
    if (!greeter && !room.is_party())
        greeter = any_of(residents_who(is_at_keyboard));
    if (!greeter)
        return;
    stage_.enter(*greeter, room);
    stage_.say(*greeter, room, greeting_for(visitor.name, chance_()));
}

void Life::answer_line(Person& visitor, Room& room, std::string const& text)
{
    // A resident named in the line answers even when away or busy, as long as they are in the
    // room. Only if nobody is named does any listener answer.
    auto const addressed =
        residents_who([&](auto& person) { return room.holds(person) && mentions(text, person.name); });
    if (auto const* speaker = any_of(addressed.empty() ? listeners_in(room) : addressed))
        stage_.say(*speaker, room, reply_to(ProductKind::StarCraft2, text, visitor.name, chance_()));
}

void Life::answer_whisper(Person& visitor, Person& resident, std::string const& text)
{
    if (!resident.is_online() || !visitor.is_online())
        return;
    // "party" is tested first, so a whisper that mentions both words brings a party invitation.
    if (mentions(text, "party"))
        stage_.invite_to_party(resident, visitor);
    else if (mentions(text, "group"))
        stage_.invite_to_club(visitor, club_id::war_council);
    else
        stage_.whisper(resident, visitor, reply_to(ProductKind::StarCraft2, text, visitor.name, chance_()));
}

// Activity among residents

/// Simulates one event in a room with a visitor and schedules the next. Stops when no visitor is left.
void Life::pass_time()
{
    is_time_passing_ = !stage_.visitors().empty();
    if (!is_time_passing_)
        return;
    // Planned before the event itself, so the early returns below skip one event without ending
    // the chain.
    plan(event_interval, [this] { pass_time(); });

    auto const& visitor = stage_.visitors()[chance_() % stage_.visitors().size()]->person();
    auto rooms = stage_.rooms_of(visitor);
    // Parties are left out so that strangers don't wander into them.
    std::erase_if(rooms, std::mem_fn(&Room::is_party));
    if (rooms.empty())
        return;
    auto& room = *rooms[chance_() % rooms.size()];

    // About three events in five are chats, and one each is a change of members or of presence. A
    // chat in a room that is too quiet becomes a change of members as well.
    switch (chance_() % 5) {
    case 0: return come_or_go(room);
    case 1: return change_a_presence();
    default: return chat_in(room);
    }
}

void Life::chat_in(Room& room)
{
    auto listeners = listeners_in(room);
    if (listeners.size() < 2)
        return come_or_go(room);
    // After the shuffle the first two are different people, so nobody replies to their own remark.
    std::ranges::shuffle(listeners, chance_);

    // The running number moves on with each chat, across all rooms, instead of being drawn at
    // random. The planned reply keeps a reference to the exchange, which must still exist after
    // the delay.
    auto const& exchange = exchange_in(ProductKind::StarCraft2, exchanges_held_++);
    stage_.say(*listeners[0], room, std::string(exchange.remark));
    plan(reading_time,
         [this, &room, &exchange, other = listeners[1]] { stage_.say(*other, room, std::string(exchange.reply)); });
}

/// Keeps a room at about its initial size. Only strangers come and go; friends stay in their rooms.
void Life::come_or_go(Room& room)
{
    auto const size = room.members.size();
    // Recorded on the first call for a room and kept from then on, with a minimum of 4: a room
    // first seen with 2 members is filled up to about 4.
    auto const usual_size = usual_sizes_.try_emplace(&room, std::max(size, smallest_room)).first->second;
    // With a usual size of 6, a room of 5 gains a member and a room of 7 loses one, while at 6 the
    // extra 0 or 1 decides. `goes` then selects members who can leave or outsiders who can join.
    bool const goes = size + chance_() % 2 > usual_size;
    auto* resident = any_of(residents_who(
        [&](auto& person) { return person.is_online() && !person.is_friend() && room.holds(person) == goes; }));
    if (resident && goes)
        stage_.leave(*resident, room);
    else if (resident)
        stage_.enter(*resident, room);
}

/// Friends who are in no room come online and go offline. The others stay online and change their presence.
void Life::change_a_presence()
{
    // `Available` fills three of the six places, so it comes up half the time and rooms keep
    // enough listeners.
    constexpr std::array moods{PresenceKind::Available, PresenceKind::Available, PresenceKind::Available,
                               PresenceKind::InGame,    PresenceKind::Away,      PresenceKind::Busy};
    // Half of the draws are limited to friends, whose changes would otherwise be rare among so
    // many strangers.
    auto* resident = any_of(chance_() % 2 == 0 ? residents_ : residents_who(&Person::is_friend));
    if (!resident)
        return;
    // An online friend outside all rooms goes offline. One who is already offline gets a mood from
    // the list, and since `Offline` isn't in it, comes back online.
    bool const signs_off = resident->is_friend() && resident->is_online() && stage_.rooms_of(*resident).empty();
    stage_.set_presence(*resident, signs_off ? PresenceKind::Offline : moods[chance_() % moods.size()]);
}

std::vector<Person*> Life::listeners_in(Room const& room) const
{
    // In a party, residents answer even if their presence is away, busy or in game.
    return residents_who(
        [&](auto& person) { return room.holds(person) && (room.is_party() || is_at_keyboard(person)); });
}

// Filters a copy, so callers may shuffle or shorten the result without changing `residents_`.
std::vector<Person*> Life::residents_who(std::function<bool(Person const&)> const& fits) const
{
    auto found = residents_;
    std::erase_if(found, [&](Person const* person) { return !fits(*person); });
    return found;
}

// Null for an empty list also avoids a division by zero in the modulo, and callers take it to mean
// that nobody fits.
Person* Life::any_of(std::vector<Person*> const& people)
{
    return people.empty() ? nullptr : people[chance_() % people.size()];
}

} // namespace realm
