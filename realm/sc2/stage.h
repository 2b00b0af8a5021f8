#pragma once

#include "realm/audible.h"
#include "realm/sc2/visitor.h"

#include <deque>
#include <list>

namespace realm {

/// The people and rooms of the chat world, and all that anybody can do there. Whatever happens is told to the
/// visitors whom it concerns. Residents and visitors act through the same verbs; one that makes no sense, such as
/// speaking in a room where one isn't, does nothing. References to people and rooms stay valid.
class Stage : public Audible {
public:
    // People

    /// A friend appears in the lists of the visitors who are there.
    Person& add(Persona);
    std::deque<Person>& people() { return people_; }
    Person* find(std::uint32_t id);

    /// The first who bears the name, who must exist.
    Person& named(std::string_view name);

    /// Going offline takes the person out of every room.
    void set_presence(Person&, sc2::PresenceKind);

    // Channels

    /// Opens the channel if nobody was there yet.
    Room& channel(sc2::ConversationKey const&);
    std::vector<Room*> rooms_of(Person const&);

    void enter(Person& resident, Room&);

    /// Makes that many strangers and lets them enter together.
    std::vector<Person*> populate(Room&, std::size_t count);

    void leave(Person&, Room&);

    /// Unlike one who leaves, a visitor who is put out is told so.
    void put_out(Person&, Room&, std::uint16_t reason);

    void say(Person const&, Room const&, std::string const& text);

    /// False if the addressee is offline.
    bool whisper(Person const& from, Person const& to, std::string const& text);

    // Invitations

    /// Founds a party for the host and the guest. A guest who has no channel index left doesn't hear of it.
    Room& invite_to_party(Person& host, Person& guest);
    void set_party_status(Person const&, Room&, sc2::PartyMemberStatus);
    void invite_to_club(Person& guest, std::uint32_t club_id);

    // Visitors

    /// An earlier connection of the same person is cut.
    void arrive(Visitor&);
    void depart(Visitor&);
    std::vector<Visitor*> const& visitors() const { return visitors_; }

    /// Null for residents, and for those who have gone.
    Visitor* visitor_of(Person const&) const;

    /// Grants a join of a visitor who has an index free: lets them in, confirms it and lists the members.
    void seat(Visitor&, Room&, std::uint32_t join_token);
    void confirm_seat(Visitor&, Room const&, std::optional<std::uint32_t> join_token);

private:
    void admit(std::vector<Person*> const&, Room&, std::optional<sc2::PartyMemberStatus> = {});
    void list_room(Visitor&, Room const&);
    void tell_change(Room const&, sc2::MembershipChange const&);

    std::deque<Person> people_;
    std::list<Room> rooms_;
    std::vector<Visitor*> visitors_;
};

} // namespace realm
