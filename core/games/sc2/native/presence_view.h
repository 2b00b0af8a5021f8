#pragma once
#include "core/games/sc2/native/presence_kind.h"
#include "core/games/sc2/native/records/presence.h"
#include "core/games/sc2/toon.h"
#include "system/bytes.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace sc2 {

/// The handles of the presence fields that the client uses.
namespace presence_field {
constexpr std::uint32_t program = 0x10003;
constexpr std::uint32_t second_account_id = 0x10005;
constexpr std::uint32_t second_program = 0x10009;
constexpr std::uint32_t away = 0x10010;
constexpr std::uint32_t busy = 0x10011;
constexpr std::uint32_t portrait = 0x10013;
constexpr std::uint32_t profile = 0x10014;
constexpr std::uint32_t toon = 0x10019;
constexpr std::uint32_t account_id = 0x1001B;
constexpr std::uint32_t second_away = 0x10020;
constexpr std::uint32_t second_busy = 0x10022;
constexpr std::uint32_t in_game = 0x50002;
constexpr std::uint32_t clan_tag = 0x50004;
constexpr std::uint32_t game_info = 0x60001;

/// A field announced with this type holds an account id, whatever its handle.
constexpr std::uint8_t account_id_type = 21;
} // namespace presence_field

/// One person's presence, decoded from the fields.
struct PresenceView {
    /// The address of the person's profile.
    std::optional<ProfileAddress> id_pair;
    std::optional<ToonHandle> toon;
    /// The clan tag.
    std::optional<std::string> text_value;
    /// The account id.
    std::optional<std::uint32_t> primary_id;
    /// The portrait: the field's first number in the low half, its second in the high half.
    std::optional<std::uint32_t> halves_word;
    PresenceKind view_kind = PresenceKind::Unknown;

    bool operator==(PresenceView const&) const = default;
};

} // namespace sc2

namespace sc2::presence {

struct FieldValue {
    Bytes bytes;
    /// The number of the update that wrote the value.
    std::uint64_t written_at = 0;
};

/// Both maps are keyed by field handle.
using FieldValues = std::map<std::uint32_t, FieldValue>;
using FieldSpecs = std::map<std::uint32_t, PresenceField>;

PresenceKind presence_kind(FieldValues const&, std::optional<bool> online);
PresenceView view_of_fields(FieldValues const&, FieldSpecs const&, std::optional<bool> online);

} // namespace sc2::presence
