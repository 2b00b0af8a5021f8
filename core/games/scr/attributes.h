#pragma once
#include "core/games/scr/records.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace scr {

enum class ScrPresence : std::uint8_t { Available, Away, Busy, InGame, InLobby };

/// What a member's attributes say. Their names compare without regard to ASCII case, and the first match counts.
namespace attributes {

std::optional<std::string_view> find(ScrMember const&, std::string_view name);
std::optional<std::string_view> find_battle_tag(ScrMember const&);
/// Whatever its capitals and the blanks around it.
bool has_battle_tag(ScrMember const&, std::string_view battle_tag);

ScrPresence presence_of(ScrMember const&);

/// A web address, or the name of a picture without its ending. The service chose it: it is no safe file name.
std::optional<std::string> avatar_text(ScrMember const&);

} // namespace attributes
} // namespace scr
