/*
 * Reads pages of changes to the friends list and, separately, pages of the characters of friends'
 * accounts. In the first, `friend_update` reads an operation that leads either to a bare identity
 * or to an entry, whose container kind then selects the character, account or presence layout. The
 * variant in `FriendIdentity` records whether the friend is a character or an account. In the
 * second, `friend_toon` reads all its values in wire order before it notes any of them for the
 * trace.
 */
#pragma once
#include "core/games/sc2/native/records/debug_text.h"
#include "core/games/sc2/native/records/friends.h"
#include "core/games/sc2/native/records/layouts/shared.h"

namespace sc2::layout {

// The positions are the choice numbers on the wire, 0 to 2, so the order must not change. The
// 2-bit selector can also carry 3, which `kept_friend` refuses.
enum class FriendContainer : std::uint8_t { Character, Account, PersistentPresenceUpdate };

constexpr TextForm nickname_text{.length_bits = 7, .max_characters = 27};
constexpr TextForm note_text{.length_bits = 9, .max_characters = 127};

/// The member `m_fullName` of an account's container type.
void real_name(auto& wire, TypeId container, std::optional<std::string>& name)
{
    auto const scope = wire.enter("full_name");
    // Goes from the container to its member and then to the type inside the optional. As the
    // container is a parameter, friends and blocked accounts can share this function.
    auto const type = wire.optional_element_type(wire.member_type(container, "m_fullName"));
    if (wire.present(name))
        wire.value("value", type, RealName{name});
    wire.describe("optional name", "{}", text_or_none(name));
}

void custom_message(auto& wire)
{
    auto const scope = wire.enter("custom_message");
    // Nothing here is kept, but both callers read more fields after it, and those start at a
    // different bit depending on this flag and the length of the text.
    auto const present = wire.choose(false, optional_flag);
    if (present) {
        wire.unused_signed("timestamp");
        wire.unused("text", note_text);
    }
    wire.describe("optional", "{}", presence_text(present));
}

// Serves both a full character entry and the identity in a removal. The first passes a step named
// "identity"; the second has already entered that scope and passes `here`.
void friend_toon_handle(auto& wire, Step step, FriendIdentity& identity)
{
    static constexpr HandleWords words{"toon handle field", "toon handle field", "friend character program id",
                                       "friend character region", "friend character realm"};
    auto const type = wire.member_type(wire.type_named("Battlenet::Client::Toon::ToonSelected"), "m_toonHandle");
    toon_handle(wire, step, type, held<FriendIdentity::Character>(identity.value), words);
}

void character_friend(auto& wire, FriendEntry& entry)
{
    auto const type = wire.type_named("Battlenet::Friends::FriendContainer5::Character");
    friend_toon_handle(wire, "identity", entry.identity);
    // A character must carry a display name, so there is no presence flag to read. For an account
    // the name is optional and has a different text form.
    wire.field("display_name", filled(entry.display_name), toon_name_text);
    wire.member("profile", type, "m_profile", entry.profile);
    optional_text(wire, "note", entry.note, note_text);
}

void account_friend(auto& wire, FriendEntry& entry)
{
    auto const type = wire.type_named("Battlenet::Friends::FriendContainer5::Account");
    wire.field("identity.account_id", held<FriendIdentity::Account>(entry.identity.value).id, uint32);
    real_name(wire, type, entry.full_name);
    optional_text(wire, "display_name", entry.display_name, nickname_text);
    wire.member("profile", type, "m_profile", entry.profile);
    custom_message(wire);
    optional_text(wire, "note", entry.note, note_text);
    // These last values are dropped but must be read, because the next update in the page starts
    // right after them. The final two alone take 64 + 32 = 96 bits.
    wire.unused_signed("last_online");
    wire.unused("account_serial", uint64);
    wire.unused("game_account_id", uint32);
}

// Identifies the friend by account id and supplies no name, note or profile. In the resulting
// `FriendEntry`, nothing but the identity comes from this layout.
void friend_presence(auto& wire, FriendEntry& entry)
{
    wire.field("identity.account_id", held<FriendIdentity::Account>(entry.identity.value).id, uint32);
    custom_message(wire);
    wire.unused_signed("last_online");
}

inline bool is_character(FriendIdentity const& identity)
{
    return std::holds_alternative<FriendIdentity::Character>(identity.value);
}

void kept_friend(auto& wire, FriendEntry& entry)
{
    auto const scope = wire.enter("entry");
    // The identity can only suggest a character or an account, never a presence update. That third
    // kind comes from the selector on the wire, and its identity is an account as well.
    auto container = is_character(entry.identity) ? FriendContainer::Character : FriendContainer::Account;
    wire.field("kind", container, choice_selector(2));
    switch (container) {
    case FriendContainer::Character: character_friend(wire, entry); break;
    case FriendContainer::Account: account_friend(wire, entry); break;
    case FriendContainer::PersistentPresenceUpdate: friend_presence(wire, entry); break;
    default: wire.refuse("friends update contains an unknown container choice");
    }
    wire.describe("FriendEntry", "variant {}", static_cast<int>(container));
}

void prior_friend_id(auto& wire, FriendIdentity& identity)
{
    auto const scope = wire.enter("identity");
    // The single bit is 1 for a character and 0 for an account, the reverse of `FriendContainer`,
    // where a character is 0 and an account 1. The two selectors can't be exchanged.
    if (wire.choose(is_character(identity), choice_selector(1)))
        friend_toon_handle(wire, here, identity);
    else
        wire.field(held<FriendIdentity::Account>(identity.value).id, uint32);
    // Formatting the identity is work that only a trace needs, so live decoding leaves it out.
    if (wire.traced)
        wire.describe("identity", "{}", debug_fmt(identity));
}

void removed_friend(auto& wire, FriendEntry& entry)
{
    auto const scope = wire.enter("entry");
    prior_friend_id(wire, entry.identity);
    wire.describe("FriendEntry", "identity only");
}

void friend_update(auto& wire, FriendUpdate& update)
{
    auto const operation_bits = wire.field(update.operation, choice_selector(2));
    // Two bits can carry 3, one more than `Modify`. The check must come before the branch below,
    // which would otherwise read an unknown operation as a full entry.
    if (!wire.require(update.operation <= FriendUpdateOperation::Modify,
                      "friends snapshot has an unknown update choice"))
        return;
    wire.note("operation", operation_bits, "choice selector", name_of(update.operation));

    // An addition and a modification have the same layout, so only a removal needs its own.
    if (update.operation == FriendUpdateOperation::Remove)
        removed_friend(wire, update.entry);
    else
        kept_friend(wire, update.entry);
    wire.describe("FriendUpdate", "{}", name_of(update.operation));
}

void friends_list_notify(auto& wire, FriendsPage& page)
{
    static constexpr ListForm updates{
        .count_bits = 7, .max_count = 64, .too_many = "friends snapshot has too many updates", .element_levels = 0};

    // The flag comes before the updates here, but after the entries in `toons_of_friends_notify`.
    optional_bool(wire, "complete", page.complete);
    wire.list("updates", page.updates, updates, [&](FriendUpdate& update) { friend_update(wire, update); });
    wire.describe("FriendsPage", "2 fields");
}

/// The traces are in the order of the record's members, which isn't the wire order.
void friend_toon(auto& wire, FriendToon& toon)
{
    auto& name = toon.toon_name;
    // The wire has no presence flag for the profile: its label and id are read for every toon.
    // They go into a local address first, and `unless_blank` then decides whether it counts as a
    // profile.
    auto address = toon.profile.value_or(ProfileAddress{});
    auto const region_bits = wire.field(name.region, uint8);
    auto const program_bits = wire.field(name.program_id, fourcc);
    auto const realm_bits = wire.field(name.realm, uint32);
    auto const name_bits = wire.field(name.name, toon_name_text);
    auto const label_bits = wire.field(address.label, uint32);
    auto const id_bits = wire.field(address.id, uint64);
    auto const account_bits = wire.field(toon.account_id, uint32);
    // The program is on the wire once, as part of the toon name. The toon's own member is a copy,
    // which is why both notes below point to the same bits.
    toon.program_id = name.program_id;
    toon.profile = unless_blank(address);

    wire.describe("object", "4 fields");
    wire.note("account_id", account_bits, uint32.label, toon.account_id);
    wire.note("program_id", program_bits, fourcc.label, toon.program_id);
    // The label and the id are read back to back, so the profile spans from the start of one to
    // the end of the other: 32 + 64 = 96 bits.
    wire.note("profile", {label_bits.start, id_bits.end}, "object", "2 fields");
    {
        auto const scope = wire.enter("profile");
        wire.note("label", label_bits, uint32.label, address.label);
        wire.note("id", id_bits, uint64.label, address.id);
    }
    // Region, program, realm and name are the first four values read, so one span covers them. A
    // field inserted between them would be counted as part of the name.
    wire.note("toon_name", {region_bits.start, name_bits.end}, "object", "4 fields");
    auto const scope = wire.enter("toon_name");
    wire.note("region", region_bits, uint8.label, name.region);
    wire.note("program_id", program_bits, fourcc.label, name.program_id);
    wire.note("realm", realm_bits, uint32.label, name.realm);
    wire.note("name", name_bits, toon_name_text.label, name.name);
}

void toons_of_friends_notify(auto& wire, FriendToonPage& page)
{
    static constexpr ListForm entries{.count_bits = 7,
                                      .max_count = 100,
                                      .too_many = "friend toon notification has too many entries",
                                      .count_label = ""};

    // `friend_toon` notes the account id first although it is read last, so the trace is told to
    // keep the order in which the notes are made.
    wire.keep_trace_order();
    wire.list("entries", page.entries, entries, [&](FriendToon& toon) { friend_toon(wire, toon); });
    auto const complete_bits = wire.field(page.complete, boolean);
    wire.note("complete", complete_bits, boolean.label, page.complete);
    wire.describe("FriendToons", "{} entries", page.entries.size());
}

} // namespace sc2::layout
