/*
 * Builds the label of a channel member; a clan tag is also put before the "User 42" form.
 */
#include "core/games/sc2/chat/names.h"

#include "core/battle_tag.h"

namespace sc2::chat {

std::string member_display_name(MemberEntry const& member)
{
    auto const name = member.display_name ? std::string(strip_discriminator(*member.display_name))
                                          : "User " + std::to_string(member.member_handle);
    return member.clan_tag ? "<" + *member.clan_tag + "> " + name : name;
}

} // namespace sc2::chat
