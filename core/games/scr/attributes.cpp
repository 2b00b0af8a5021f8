#include "core/games/scr/attributes.h"

#include "system/strings.h"
#include "system/unicode.h"

namespace scr::attributes {
namespace {

bool says_something(ScrMember const& member, std::string_view name)
{
    return !unicode::trim(find(member, name).value_or("")).empty();
}

std::optional<std::string_view> avatar_as_given(ScrMember const& member)
{
    if (member.avatar && member.avatar->avatar_url)
        return *member.avatar->avatar_url;
    if (member.avatar && member.avatar->avatar_id)
        return *member.avatar->avatar_id;
    for (auto const* name : {"avatar_url", "avatar_id", "avatar", "profile_avatar", "toon_profile_avatar"}) {
        if (auto const value = find(member, name))
            return value;
    }
    return std::nullopt;
}

} // namespace

std::optional<std::string_view> find(ScrMember const& member, std::string_view name)
{
    for (auto const& [key, value] : member.attributes) {
        if (strings::equal_ignoring_ascii_case(key, name))
            return value;
    }
    return std::nullopt;
}

std::optional<std::string_view> find_battle_tag(ScrMember const& member)
{
    return find(member, "battle_tag");
}

bool has_battle_tag(ScrMember const& member, std::string_view battle_tag)
{
    auto const own = find_battle_tag(member);
    return own && unicode::to_lower(unicode::trim(*own)) == unicode::to_lower(unicode::trim(battle_tag));
}

ScrPresence presence_of(ScrMember const& member)
{
    auto const given = find(member, "presence").value_or(find(member, "status").value_or(""));
    auto const status = strings::ascii_lower(unicode::trim(given));
    if (status == "dnd" || status == "do_not_disturb" || status == "busy")
        return ScrPresence::Busy;
    if (status == "away")
        return ScrPresence::Away;
    if (says_something(member, "game_info"))
        return ScrPresence::InGame;
    return says_something(member, "lobby_info") ? ScrPresence::InLobby : ScrPresence::Available;
}

std::optional<std::string> avatar_text(ScrMember const& member)
{
    auto const given = avatar_as_given(member);
    if (!given)
        return std::nullopt;
    auto text = unicode::trim(*given);
    if (text.starts_with("http://") || text.starts_with("https://"))
        return std::string(text);
    text = text.substr(0, text.find('?'));
    if (text.ends_with(".jpg") || text.ends_with(".png"))
        text.remove_suffix(4);
    return std::string(text);
}

} // namespace scr::attributes
