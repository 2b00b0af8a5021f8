/*
 * Turns a person into the records that the service sends: presence, friend entry and profile
 * block. One table lists the presence fields with their sizes and the functions that encode them.
 * Both the announcement of the fields and the updates walk this table, so they agree on handles,
 * sizes and order.
 */
#include "realm/sc2/portrayal.h"

#include "core/games/sc2/chat/portrait_table.h"
#include "core/games/sc2/native/presence_view.h"

namespace realm {
namespace {

namespace field = sc2::presence_field;
using Value = std::optional<Bytes>;

// Appends the numbers in argument order. Each takes the width of its own type, so the argument
// types decide the size of the field.
Bytes big_endian(std::unsigned_integral auto... numbers)
{
    Bytes bytes;
    (append_big_endian(bytes, numbers), ...);
    return bytes;
}

/// The account id is sent only for friends of the account.
Value account_value(Person const& person)
{
    return person.relation == Relation::AccountFriend ? Value(big_endian(person.account_id)) : std::nullopt;
}

Value portrait_value(Person const& person)
{
    return person.portrait ? Value(big_endian(person.portrait->atlas, person.portrait->cell)) : std::nullopt;
}

Value profile_value(Person const& person)
{
    auto const [label, id] = person.profile();
    return big_endian(label, id);
}

Value toon_value(Person const& person)
{
    auto const [region, program, realm, id] = person.toon();
    return big_endian(region, program, realm, id);
}

// At most one of the three flags has a value, because a person has one presence. Available and
// Offline set none of them.
template <sc2::PresenceKind Kind>
Value flag_value(Person const& person)
{
    return person.presence == Kind ? Value(Bytes{1}) : std::nullopt;
}

/// The tag's length precedes it in two bytes: half the length, then its lowest bit.
Value clan_tag_value(Person const& person)
{
    auto const length = person.clan_tag.size();
    if (length == 0)
        return std::nullopt;
    // A tag of five bytes starts with 2 and 1, since 2 * 2 + 1 = 5.
    Bytes bytes{static_cast<std::uint8_t>(length / 2), static_cast<std::uint8_t>(length % 2)};
    append(bytes, as_bytes(person.clan_tag));
    return bytes;
}

// A field without a fixed size has its size sent in each update. `value_of` returns nothing if the
// person lacks the field.
struct Field {
    std::uint32_t handle;
    std::optional<std::uint16_t> fixed_size;
    Value (*value_of)(Person const&);
};

// A fixed size must equal the number of bytes that the function returns. For the toon these are 1
// + 4 + 4 + 8 = 17.
constexpr Field fields[] = {
    {field::account_id, 4, account_value},
    {field::portrait, 4, portrait_value},
    {field::profile, 12, profile_value},
    {field::toon, 17, toon_value},
    {field::away, 1, flag_value<sc2::PresenceKind::Away>},
    {field::busy, 1, flag_value<sc2::PresenceKind::Busy>},
    {field::in_game, 1, flag_value<sc2::PresenceKind::InGame>},
    {field::clan_tag, std::nullopt, clan_tag_value},
};

std::optional<std::string> unless_empty(std::string const& text)
{
    return text.empty() ? std::nullopt : std::optional(text);
}

} // namespace

sc2::PresenceFields presence_fields()
{
    sc2::PresenceFields announcement;
    for (auto const& field : fields)
        announcement.entries.push_back({.handle = field.handle, .fixed_size = field.fixed_size});
    return announcement;
}

sc2::PresenceUpdate presence_of(Person const& person)
{
    sc2::PresenceUpdate update{.local_presence_id = person.id, .online = person.is_online()};
    // Every field ends up either among the handles or among the cleared ones, so no earlier value
    // survives. Going from Away to Busy clears the one flag and sets the other.
    for (auto const& field : fields) {
        auto const value = field.value_of(person);
        if (!value) {
            update.cleared_handles.push_back(field.handle);
            continue;
        }
        update.handles.push_back(field.handle);
        append(update.field_data, *value);
        // The values are joined without separators, so the size of a variable one must be sent. It
        // includes the two length bytes of the clan tag.
        if (!field.fixed_size)
            update.variable_sizes.push_back(static_cast<std::uint16_t>(value->size()));
    }
    return update;
}

sc2::FriendEntry friend_entry_of(Person const& person)
{
    // Account friends are identified by account and may show a battle tag. Everyone else is
    // identified by character, without the full name.
    if (person.relation == Relation::AccountFriend)
        return {.identity = {sc2::FriendIdentity::Account{person.account_id}},
                .display_name = person.battle_tag.value_or(person.name),
                .full_name = unless_empty(person.full_name),
                .note = unless_empty(person.note)};

    auto const toon = person.toon();
    return {.identity = {sc2::FriendIdentity::Character{toon.program_id, toon.region, toon.realm, toon.id}},
            .display_name = person.name,
            .note = unless_empty(person.note),
            .profile = person.profile()};
}

Bytes profile_block_of(Person const& person)
{
    auto block = to_bytes(sc2::chat::portrait_marker);
    // The reward id is sent doubled, in the longest number format: 0xF and the bits above the lowest 32 in one byte,
    // then the lowest 32 bits.
    auto const number = std::uint64_t{person.portrait_reward.value_or(0)} << 1;
    // The shift needs 64 bits to keep the highest bit: reward 0x80000001 becomes 0x100000002, sent
    // as F1 00 00 00 02. Without a reward the bytes are F0 and four zeros.
    append(block, big_endian(static_cast<std::uint8_t>(0xF0 | number >> 32), static_cast<std::uint32_t>(number)));
    return block;
}

} // namespace realm
