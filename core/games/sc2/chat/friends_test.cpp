/*
 * Checks how names are matched, how pages of updates change the friends map, and how the friends
 * and block lists are merged and sorted. `friends_of` builds its maps through
 * `apply_friend_updates`, so test entries get the same treatment as received ones.
 */
#include "core/games/sc2/chat/friends.h"

#include "core/battle_tag.h"
#include "core/games/sc2/bsn/value.h"
#include "core/games/sc2/chat/blocks.h"
#include "core/games/sc2/chat/portraits.h"
#include "core/games/sc2/native/presence.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

using enum FriendUpdateOperation;
using testing::ElementsAre;
using testing::FieldsAre;

FriendIdentity account(std::uint32_t id)
{
    return {FriendIdentity::Account{id}};
}

// Each entry arrives as a page of its own; a repeated identity would be merged instead of
// replaced.
Friends friends_of(std::vector<FriendEntry> const& entries)
{
    Friends friends;
    for (auto const& entry : entries)
        apply_friend_updates(friends, {{{Add, entry}}});
    return friends;
}

TEST(Names, OnlyDigitsAfterTheLastHashSignAreADiscriminator)
{
    EXPECT_EQ(strip_discriminator("Mira#1234"), "Mira");
    EXPECT_EQ(strip_discriminator("a#1#2"), "a#1");
    // These stay whole because the name or the digits are missing, or because something other than
    // digits follows the hash sign.
    for (auto const* whole : {"", "1234", "#1234", "Mira#", "Mira#12a", "Mira#a12", "Mira12"})
        EXPECT_EQ(strip_discriminator(whole), whole);
}

TEST(Friends, UpdateChangesOnlyTheGivenFields)
{
    auto friends = friends_of({{account(1), "Nova", "November", "old"}, {account(2), "Gone"}});
    // Friend 1 gets only a new note, the removal of the unknown friend 9 has no effect, and the
    // modification of the unknown friend 3 adds it.
    apply_friend_updates(friends, {{{Modify, {.identity = account(1), .note = "new"}},
                                    {Remove, {account(2)}},
                                    {Remove, {account(9)}},
                                    {Modify, {account(3), "Added"}}}});
    ToonFullName const toon{.name = "Ghost#1"};
    // The first entry brings the profile and the second the name, and friend 1 must end up with
    // both. Friend 3 gets nothing from another program's character, and friend 9 isn't in the map.
    apply_friend_toons(friends, {{{1, bsn::fourcc("S2"), ProfileAddress{4, 5}, {}},
                                  {1, bsn::fourcc("S2"), std::nullopt, toon},
                                  {3, bsn::fourcc("W3"), std::nullopt, toon},
                                  {9, bsn::fourcc("S2"), std::nullopt, toon}}});
    EXPECT_EQ(friends,
              friends_of({{account(1), "Nova", "November", "new", ProfileAddress{4, 5}, toon}, {account(3), "Added"}}));
}

TEST(Friends, MatchNamesWithoutDiscriminatorSurnameOrCase)
{
    auto const friends = friends_of({{account(1), " Nova#123 ", "November Terra"}, {account(2), "Odd#1a"}});
    auto const bearers = [&](std::string_view name) {
        return std::ranges::count_if(friends, [&](auto const& entry) { return could_mean(name, entry.second); });
    };
    for (auto const* name : {"nova", "NOVA#123", "november", "November Terra"})
        EXPECT_EQ(bearers(name), 1) << name;
    // A surname alone, a part of a word and a part of the number don't match. "Odd" fails because
    // "#1a" isn't a discriminator and so belongs to the name.
    for (auto const* name : {"Nov", "Terra", "Nova#12", "Odd", ""})
        EXPECT_EQ(bearers(name), 0) << name;
}

TEST(Friends, AreSortedByNameAndIdentifiedByAccountOrCharacter)
{
    ToonFullName const toon{.name = "Ghost#1"};
    ProfileAddress const one{4, 1}, other{4, 2};
    // Region 300 exceeds a byte, so the expected handles below contain the fallback, 1.
    auto const character = [](std::uint64_t id) { return FriendIdentity{FriendIdentity::Character{7, 300, 2, id}}; };
    // Ten friends give six rows. Character 10 joins account 1 through the same name and profile,
    // while character 11 has another profile and stays separate. Account 3 has a blank display
    // name, and characters 12 and 13 have no name at all.
    auto const friends = friends_of({
        {.identity = account(1), .full_name = " Zed ", .profile = one},
        {.identity = account(2), .display_name = "bee", .toon_name = toon},
        {account(3), "  ", "Hidden Name"},
        {account(4), "Bee"},
        {character(9), "Ant"},
        {character(8), "BEE"},
        {.identity = character(10), .display_name = "zed", .profile = one},
        {.identity = character(11), .display_name = "ZED", .profile = other},
        {character(12)},
        {character(13)},
    });
    auto const named = [](char const* name, auto target, auto toon_name) {
        using testing::_;
        // `FieldsAre` matches by position, so a new field in `FriendSnapshotEntry` needs a matcher
        // here too.
        return FieldsAre(name, _, _, _, PresenceKind::Offline, WhisperTarget{target}, toon_name);
    };
    // The three bees differ only in case, so their identities decide the order: accounts 2 and 4,
    // then character 8.
    EXPECT_THAT(friends_snapshot(friends, PresenceStore(), Portraits({})).friends,
                ElementsAre(named("Ant", WhisperTarget::Toon{{1, 7, 2, 9}}, std::nullopt),
                            named("bee", WhisperTarget::AccountId{2}, toon),
                            named("Bee", WhisperTarget::AccountId{4}, std::nullopt),
                            named("BEE", WhisperTarget::Toon{{1, 7, 2, 8}}, std::nullopt),
                            named("Zed", WhisperTarget::AccountId{1}, std::nullopt),
                            named("ZED", WhisperTarget::Toon{{1, 7, 2, 11}}, std::nullopt)));
    auto const person = [&](FriendIdentity const& identity) { return identity_of(friends.at(identity), friends); };
    EXPECT_EQ(person(character(10)), WhisperTarget{WhisperTarget::AccountId{1}});
    EXPECT_EQ(person(account(4)), WhisperTarget{WhisperTarget::AccountId{4}});
    EXPECT_EQ(person(character(8)), (WhisperTarget{WhisperTarget::Toon{{1, 7, 2, 8}}})) << "names aren't unique";
    EXPECT_EQ(person(character(13)), (WhisperTarget{WhisperTarget::Toon{{1, 7, 2, 13}}})) << "nameless friends differ";
}

TEST(Blocks, AreSortedByNameIgnoringCase)
{
    Blocks blocks;
    blocks.add({{{4, "Old"}, {3, "bot"}, {2, "Bot"}, {9}}});
    // The second page changes account 4: its display name is now absent, so the full name serves
    // as its name.
    blocks.add({{{4, std::nullopt, "aaron"}}});
    // Account 9 has no name and is sorted under the label made from its id. "Bot" and "bot" are
    // equal without case, and account 2 comes before 3 although the page had them the other way
    // round.
    EXPECT_EQ(blocks.list(),
              (BlockList{{{"aaron", "aaron", 4}, {"Account #9", {}, 9}, {"Bot", {}, 2}, {"bot", {}, 3}}}));
}

} // namespace
} // namespace sc2::chat
