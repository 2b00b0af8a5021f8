/*
 * Keeps the people and rooms and carries out every action on them, then tells the connected
 * visitors. A visitor hears about a room only while holding a channel index for it. Whether the
 * index is taken or freed before or after a change to the members thus decides whether that
 * visitor is told of the change. Entering goes through `admit` and leaving through `put_out`,
 * which keep the members, their handles and the notifications in step.
 */
#include "realm/sc2/stage.h"

#include "core/games/sc2/chat/joins.h"
#include "realm/sc2/directory.h"
#include "realm/sc2/portrayal.h"

#include <algorithm>

namespace realm {
namespace {

using sc2::ConversationKey;
using sc2::PartyMemberStatus;

// Ids are consecutive, in the order in which people were added. A person's position in `people_`
// is the id minus this, so nobody may be removed or reordered.
constexpr std::uint32_t first_person_id = 101;

/// Above the ids of the accounts that sign in.
constexpr std::uint32_t first_resident_account = 1u << 31;

constexpr std::uint16_t left_freely = 0;

Persona stranger(std::size_t number)
{
    return {.name = fmt::format("Player{:04}", number), .portrait = portrait_by_number(number)};
}

} // namespace

Person& Stage::add(Persona persona)
{
    auto const id = first_person_id + static_cast<std::uint32_t>(people_.size());
    // A deque keeps its elements in place when it grows at the end, which the pointers in rooms
    // and visitors rely on.
    auto& person = people_.emplace_back(Person{std::move(persona), id, first_resident_account + id});
    if (person.is_friend()) {
        for (auto* visitor : visitors_) {
            visitor->tell(sc2::FriendsPage{{{sc2::FriendUpdateOperation::Add, friend_entry_of(person)}}});
            visitor->watch(person);
        }
    }
    return person;
}

Person* Stage::find(std::uint32_t id)
{
    // An id below 101 wraps around to a huge number and fails the comparison, so one check covers
    // both ends.
    auto const place = id - first_person_id;
    return place < people_.size() ? &people_[place] : nullptr;
}

Person& Stage::named(std::string_view name)
{
    auto const found = std::ranges::find(people_, name, &Person::name);
    if (found == people_.end())
        panic(fmt::format("nobody in the realm is called {}", name));
    return *found;
}

void Stage::set_presence(Person& person, sc2::PresenceKind presence)
{
    // Set first, because `presence_of` reads it below. Visitors who share a room are told of the
    // leaving before the new presence.
    person.presence = presence;
    if (!person.is_online()) {
        // `rooms_of` returns a separate list of pointers, and leaving changes only the members, so
        // the loop is unaffected.
        for (auto* room : rooms_of(person))
            leave(person, *room);
    }
    for (auto* visitor : visitors_) {
        if (visitor->watches(person))
            visitor->tell(presence_of(person));
        else if (person.is_friend())
            visitor->watch(person);
    }
}

Room& Stage::channel(ConversationKey const& key)
{
    // Rooms are never removed, so a channel that everybody has left is found again, and its
    // handles go on counting.
    auto const found = std::ranges::find(rooms_, key, &Room::key);
    return found != rooms_.end() ? *found : rooms_.emplace_back(Room{key});
}

std::vector<Room*> Stage::rooms_of(Person const& person)
{
    std::vector<Room*> rooms;
    for (auto& room : rooms_) {
        if (room.holds(person))
            rooms.push_back(&room);
    }
    return rooms;
}

void Stage::enter(Person& resident, Room& room)
{
    // Admitting a member again would use up a handle and list the person twice to visitors.
    if (!room.holds(resident))
        admit({&resident}, room);
}

std::vector<Person*> Stage::populate(Room& room, std::size_t count)
{
    std::vector<Person*> crowd;
    // `add` enlarges `people_`, so the number rises with each stranger: after 12 people come
    // Player0013 and Player0014.
    while (crowd.size() < count)
        crowd.push_back(&add(stranger(people_.size() + 1)));
    admit(crowd, room);
    return crowd;
}

void Stage::leave(Person& person, Room& room)
{
    // Freed before the others are told, so that the leaving visitor gets no notice.
    if (auto* visitor = visitor_of(person))
        visitor->free_index_of(room);
    put_out(person, room, left_freely);
}

void Stage::put_out(Person& person, Room& room, std::uint16_t reason)
{
    // Extracting removes the member but keeps the entry, whose handle the notice still needs. The
    // result is empty if the person isn't in the room.
    auto const member = room.members.extract(person.id);
    if (!member)
        return;
    tell_change(room,
                {.kind = sc2::MembershipChangeKind::Leave, .member_handle = member.mapped().handle, .reason = reason});
    // Only now, because the notice to the removed visitor carries the index.
    if (auto* visitor = visitor_of(person))
        visitor->free_index_of(room);
}

void Stage::say(Person const& speaker, Room const& room, std::string const& text)
{
    // An invited guest is already among the members but can't speak before the party status
    // changes.
    if (!room.holds(speaker) || room.members.at(speaker.id).party_status == PartyMemberStatus::Invited)
        return;
    notify_listener(&room, text);
    // A speaker who is a visitor gets the line back too.
    for (auto* visitor : visitors_) {
        if (auto const index = visitor->index_of(&room))
            visitor->tell(sc2::ChatMessage{*index, room.members.at(speaker.id).handle, text});
    }
}

bool Stage::whisper(Person const& from, Person const& to, std::string const& text)
{
    if (!to.is_online())
        return false;
    notify_listener(&to, text);
    // A sender who is a visitor gets an echo that names the addressee, while the addressee gets
    // the sender's name. Residents have no connection to tell.
    if (auto* sender = visitor_of(from))
        sender->tell(sc2::ChatWhisperEcho{{to.toon_name(), text}});
    if (auto* addressee = visitor_of(to))
        addressee->tell(sc2::ChatWhisper{from.toon_name(), text});
    return true;
}

Room& Stage::invite_to_party(Person& host, Person& guest)
{
    // Added directly, not through `channel`, so that each invitation gets a room of its own.
    auto& party = rooms_.emplace_back(Room{ConversationKey::Party{}});
    admit({&host}, party, PartyMemberStatus::Online);
    admit({&guest}, party, PartyMemberStatus::Invited);

    auto* visitor = visitor_of(guest);
    // The index is taken after both were admitted, so the guest gets one complete list and then
    // the invitation. Without an index the guest stays in the party as invited.
    if (auto const index = visitor ? visitor->take_index(party) : std::nullopt) {
        list_room(*visitor, party);
        visitor->tell(sc2::ChatInvite{sc2::chat::channel_type::party, *index, host.id});
    }
    return party;
}

void Stage::set_party_status(Person const& person, Room& party, PartyMemberStatus status)
{
    if (!party.holds(person))
        return;
    auto& member = party.members.at(person.id);
    member.party_status = status;
    tell_change(party,
                {.kind = sc2::MembershipChangeKind::Status, .member_handle = member.handle, .party_status = status});
}

void Stage::invite_to_club(Person& guest, std::uint32_t club_id)
{
    // Recorded even if the guest isn't connected. The message carries the guest's own toon.
    guest.club_invitations.insert(club_id);
    auto const toon = guest.toon();
    if (auto* visitor = visitor_of(guest))
        visitor->tell(sc2::ClubInviteAction{club_id, toon.program_id, toon.region, toon.realm, toon.id});
}

void Stage::arrive(Visitor& visitor)
{
    // The earlier connection departs first, which takes the person out of every room. The new one
    // starts without any.
    if (auto* earlier = visitor_of(visitor.person())) {
        earlier->cut();
        depart(*earlier);
    }
    // Precedes the registration, so the arriving visitor isn't told of this change.
    set_presence(visitor.person(), sc2::PresenceKind::Available);
    visitors_.push_back(&visitor);
}

void Stage::depart(Visitor& visitor)
{
    // A connection that `arrive` has replaced is no longer in the list. A later call for it does
    // nothing and leaves the person online.
    if (std::erase(visitors_, &visitor) > 0)
        set_presence(visitor.person(), sc2::PresenceKind::Offline);
}

Visitor* Stage::visitor_of(Person const& person) const
{
    auto const found = std::ranges::find(visitors_, &person, [](auto* visitor) { return &visitor->person(); });
    return found == visitors_.end() ? nullptr : *found;
}

void Stage::seat(Visitor& visitor, Room& room, std::uint32_t join_token)
{
    // The visitor has no index yet and so misses the notice to the others. The answer needs both
    // the handle and the index, and the complete list comes last.
    admit({&visitor.person()}, room);
    visitor.take_index(room);
    confirm_seat(visitor, room, join_token);
    list_room(visitor, room);
}

void Stage::confirm_seat(Visitor& visitor, Room const& room, std::optional<std::uint32_t> join_token)
{
    // The person must already be a member, since `at` throws otherwise.
    sc2::ChatJoin answer{.success = true,
                         .channel_index = visitor.index_of(&room),
                         .member_handle = room.members.at(visitor.person().id).handle,
                         .channel_type = sc2::chat::channel_type_of(room.key),
                         .token = join_token};
    if (auto const* channel = room.key.get_if<ConversationKey::Public>()) {
        answer.channel_name_id = channel->id;
        answer.channel_shard_index = only_shard;
    }
    visitor.tell(answer);
}

void Stage::list_room(Visitor& visitor, Room const& room)
{
    std::vector<Room::Member> members;
    for (auto const& [id, member] : room.members)
        members.push_back(member);
    // The map is ordered by person id, but the list is sent in the order of admission: person 103
    // with handle 1 precedes person 101 with handle 2.
    std::ranges::sort(members, {}, &Room::Member::handle);
    visitor.list_members(room, members, true);
}

void Stage::admit(std::vector<Person*> const& people, Room& room, std::optional<PartyMemberStatus> party_status)
{
    std::vector<Room::Member> members;
    for (auto* person : people) {
        // The counter only rises, so a handle is never reused in a room, and someone who returns
        // gets a new one.
        members.push_back({person, room.next_handle++, party_status});
        room.members.emplace(person->id, members.back());
    }
    // Each visitor in the room gets the newcomers in a single list, however many enter together.
    for (auto* visitor : visitors_) {
        if (visitor->index_of(&room))
            visitor->list_members(room, members, false);
    }
}

void Stage::tell_change(Room const& room, sc2::MembershipChange const& change)
{
    for (auto* visitor : visitors_) {
        if (auto const index = visitor->index_of(&room))
            visitor->tell(sc2::ChatMembership{.channel_index = *index, .changes = {change}});
    }
}

} // namespace realm
