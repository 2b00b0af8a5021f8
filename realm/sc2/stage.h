#pragma once

#include "realm/audible.h"
#include "realm/sc2/visitor.h"

#include <deque>
#include <list>

namespace realm {

/// The people and rooms of StarCraft II's chat, and every action that residents and visitors can take there. An action
/// notifies the visitors whom it concerns. One that isn't possible, such as speaking in a room without being a member,
/// does nothing. References to people and rooms stay valid.
class Stage : public Audible {
public:
    // People

    /// A friend is added to the friend lists of connected visitors.
    Person& add(Persona);
    std::deque<Person>& people() { return people_; }
    Person* find(std::uint32_t id);

    /// Returns the first person with this name. Panics if there is none.
    Person& named(std::string_view name);

    /// A person who goes offline leaves every room.
    void set_presence(Person&, sc2::PresenceKind);

    // Channels

    /// Creates the channel if it doesn't exist.
    Room& channel(sc2::ConversationKey const&);
    std::vector<Room*> rooms_of(Person const&);

    void enter(Person& resident, Room&);

    /// Creates that many strangers, who enter together.
    std::vector<Person*> populate(Room&, std::size_t count);

    void leave(Person&, Room&);

    /// Also notifies the removed visitor, unlike `leave`.
    void put_out(Person&, Room&, std::uint16_t reason);

    void say(Person const&, Room const&, std::string const& text);

    /// Returns false if the addressee is offline.
    bool whisper(Person const& from, Person const& to, std::string const& text);

    // Invitations

    /// Creates a party of the host and the guest. A guest without a free channel index isn't notified.
    Room& invite_to_party(Person& host, Person& guest);
    void set_party_status(Person const&, Room&, sc2::PartyMemberStatus);
    void invite_to_club(Person& guest, std::uint32_t club_id);

    // Visitors

    /// An earlier connection of the same person is cut.
    void arrive(Visitor&);
    void depart(Visitor&);
    std::vector<Visitor*> const& visitors() const { return visitors_; }

    /// Null for residents, and for visitors who have disconnected.
    Visitor* visitor_of(Person const&) const;

    /// Accepts the join of a visitor who has a free channel index: adds the visitor, confirms the join and lists the
    /// members.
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
