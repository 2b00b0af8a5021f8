#include "core/games/scr/attributes.h"

#include <gtest/gtest.h>

namespace scr {
namespace {

TEST(ScrMembers, AnIdIsTheHashOfTheLowerCasedName)
{
    EXPECT_EQ(scr_member_id("FooBar"), 0xBF9CF968U); // The published value for "foobar".
    EXPECT_EQ(scr_member_id("ÄRGER"), scr_member_id("ärger"));
}

TEST(ScrMembers, PresencePrefersAStatusToAGameAndAGameToALobby)
{
    using enum ScrPresence;
    std::pair<decltype(ScrMember::attributes), ScrPresence> const cases[] = {
        {{}, Available},
        {{{"Presence", " DND "}, {"game_info", "2v2"}}, Busy},
        {{{"status", "do_not_disturb"}}, Busy},
        {{{"status", "busy"}, {"presence", "away"}}, Away},
        {{{"presence", ""}, {"status", "away"}}, Available},
        {{{"lobby_info", "1v1"}, {"game_info", "2v2"}}, InGame},
        {{{"lobby_info", "1v1"}, {"game_info", " "}}, InLobby},
    };
    for (auto const& [given, presence] : cases)
        EXPECT_EQ(attributes::presence_of({"Mira", given}), presence) << testing::PrintToString(given);
}

TEST(ScrMembers, AnAvatarIsAnAddressOrAPicturesName)
{
    std::pair<ScrMember, std::optional<std::string>> const cases[] = {
        {{"none"}, std::nullopt},
        {{"address first", {}, ScrProfileAvatar{"a.png", "https://x.test/b.png?v=1"}}, "https://x.test/b.png?v=1"},
        {{"profile first", {{"avatar", "b"}}, ScrProfileAvatar{" a.png?v=1 "}}, "a"},
        {{"empty profile", {{"avatar", "b.jpg"}, {"AVATAR_ID", "c.PNG"}}, ScrProfileAvatar{}}, "c.PNG"},
    };
    for (auto const& [member, text] : cases)
        EXPECT_EQ(attributes::avatar_text(member), text) << member.name;
}

} // namespace
} // namespace scr
