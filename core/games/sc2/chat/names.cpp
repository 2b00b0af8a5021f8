#include "core/games/sc2/chat/names.h"

namespace sc2::chat {

std::string_view strip_discriminator(std::string_view name)
{
    auto const mark = name.find_last_not_of("0123456789");
    bool const has_discriminator = mark != name.npos && mark > 0 && mark + 1 < name.size() && name[mark] == '#';
    return has_discriminator ? name.substr(0, mark) : name;
}

std::string member_display_name(MemberEntry const& member)
{
    auto const name = member.display_name ? std::string(strip_discriminator(*member.display_name))
                                          : "User " + std::to_string(member.member_handle);
    return member.clan_tag ? "<" + *member.clan_tag + "> " + name : name;
}

} // namespace sc2::chat
