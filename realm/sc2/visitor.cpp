/*
 * Queues outgoing records for one connected client and writes them from a separate thread. `tell`
 * encodes a record and puts its bytes in a channel, and the writer thread hands them to the link
 * in turn. The visitor also remembers whose presence it has sent and which room holds each channel
 * index.
 */
#include "realm/sc2/visitor.h"

#include "realm/records/encode.h"
#include "realm/sc2/portrayal.h"
#include "system/thread.h"

#include <algorithm>

namespace realm {
namespace {

constexpr std::size_t most_changes_in_a_record = 64;

sc2::MembershipChange joining(Room::Member const& member)
{
    return {.kind = sc2::MembershipChangeKind::Join,
            .member_handle = member.handle,
            .presence_id = member.person->id,
            .toon_name = member.person->toon_name(),
            .party_status = member.party_status};
}

} // namespace

Visitor::Visitor(Person& person, NativeLink& link) : person_(person), link_(link)
{
    auto [sender, receiver] = Channel<Bytes>::unbounded();
    outbox_ = std::move(sender);
    writer_ = std::thread(&Visitor::write_out, this, std::move(receiver));
}

Visitor::~Visitor()
{
    cut();
    // The writer may be waiting for a record or be in the middle of a send. The link is cut and
    // the sender dropped before the join, so that neither wait holds it up.
    outbox_.reset();
    writer_.join();
}

/// Drops a record that can't be encoded, such as a line that is too long, and prints why.
void Visitor::tell(sc2::NativeRecord record)
{
    auto const kind = variant_name(record);
    if (auto bytes = encode_record(std::move(record)))
        tell_bytes(*std::move(bytes));
    else
        fmt::print(stderr, "realm: dropped a {} record: {}\n", kind, bytes.error().to_string());
}

void Visitor::watch(Person const& person)
{
    if (watched_.insert(person.id).second)
        tell(presence_of(person));
}

std::optional<std::uint8_t> Visitor::take_index(Room& room)
{
    // A null entry is a free slot, so a search for null finds the lowest one: with 0 and 2 taken,
    // it yields 1.
    auto const index = index_of(nullptr);
    if (index)
        rooms_[*index] = &room;
    return index;
}

void Visitor::free_index_of(Room const& room)
{
    if (auto const index = index_of(&room))
        rooms_[*index] = nullptr;
}

std::optional<std::uint8_t> Visitor::index_of(Room const* room) const
{
    auto const found = std::ranges::find(rooms_, room);
    if (found == rooms_.end())
        return std::nullopt;
    return static_cast<std::uint8_t>(found - rooms_.begin());
}

void Visitor::list_members(Room const& room, std::vector<Room::Member> const& members, bool end_of_initial)
{
    // Presences are queued first, because the join records refer to them by id.
    for (auto const& member : members)
        watch(*member.person);

    // The room must already have an index here. With 130 members, the records hold 64, 64 and 2
    // changes, and only the last can carry `end_of_initial`. An empty list sends nothing.
    sc2::ChatMembership page{.channel_index = *index_of(&room)};
    for (auto const& member : members) {
        page.changes.push_back(joining(member));
        bool const is_last = &member == &members.back();
        if (is_last || page.changes.size() == most_changes_in_a_record) {
            page.end_of_initial = is_last && end_of_initial;
            tell(page);
            page.changes.clear();
        }
    }
}

void Visitor::write_out(Receiver<Bytes> outbox)
{
    name_this_thread("realm-writer");
    while (auto const record = outbox.receive()) {
        if (!link_.send(*record))
            return cut();
    }
}

} // namespace realm
