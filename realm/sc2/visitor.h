#pragma once

#include "core/games/sc2/native/records/record.h"
#include "realm/native/link.h"
#include "realm/sc2/room.h"
#include "system/channel.h"

#include <array>
#include <thread>

namespace realm {

/// A connected client. Sending never blocks: each visitor has a thread that writes, so a client that reads slowly
/// delays nobody else.
class Visitor {
public:
    Visitor(Person&, NativeLink&);
    ~Visitor();

    Person& person() const { return person_; }

    void tell(sc2::NativeRecord);
    /// Sends the bytes in one write, even if they aren't whole records.
    void tell_bytes(Bytes bytes) { outbox_->send(std::move(bytes)); }
    void cut() const { link_.cut(); }

    /// Sends a person's presence and subscribes the visitor to it, unless that has happened already.
    void watch(Person const&);
    bool watches(Person const& person) const { return watched_.contains(person.id); }

    /// Gives the room the lowest free channel index, if one is left.
    std::optional<std::uint8_t> take_index(Room&);
    void free_index_of(Room const&);
    bool has_free_index() const { return index_of(nullptr).has_value(); }
    std::optional<std::uint8_t> index_of(Room const*) const;
    Room* room_at(std::uint8_t index) const { return index < rooms_.size() ? rooms_[index] : nullptr; }

    /// Sends that these members have joined, in as many records as necessary.
    void list_members(Room const&, std::vector<Room::Member> const&, bool end_of_initial);

private:
    static constexpr std::size_t channel_indexes = 7;

    void write_out(Receiver<Bytes>);

    Person& person_;
    NativeLink& link_;
    std::set<std::uint32_t> watched_;
    std::array<Room*, channel_indexes> rooms_{};
    std::optional<Sender<Bytes>> outbox_;
    std::thread writer_;
};

} // namespace realm
