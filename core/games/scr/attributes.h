#pragma once
#include "core/games/scr/records.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace scr {

enum class ScrPresence : std::uint8_t { Available, Away, Busy, InGame, InLobby };

/// Readers for a member's attributes. Names are compared without regard to ASCII case, and the first match counts.
namespace attributes {

std::optional<std::string_view> find(ScrMember const&, std::string_view name);
std::optional<std::string_view> find_battle_tag(ScrMember const&);
/// Ignores ASCII case and surrounding blanks.
bool has_battle_tag(ScrMember const&, std::string_view battle_tag);

ScrPresence presence_of(ScrMember const&);

/// A web address, or a picture's name without its extension. The service chose the name, so it is not safe as a file
/// name.
std::optional<std::string> avatar_text(ScrMember const&);

} // namespace attributes
} // namespace scr
