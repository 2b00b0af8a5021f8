/*
 * Checks ownership, the initial selection, moving the selection and the times of card animations.
 * Times are offsets from the fixed `start`, so the tests neither wait nor depend on a real clock.
 * Expected arrays are in product order: StarCraft2, Remastered, Warcraft3.
 */
#include "app/state/games_picker.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::ElementsAre;
using enum ProductKind;
using enum ui::GameCardState;
using Codes = std::vector<std::string>;

constexpr Instant start{1h};

TEST(GamesPicker, OwnsGamesByProgramCode)
{
    struct Case {
        char const* name;
        GamesPicker::Start start;
        PerProduct<bool> owned;
    };
    // Codes are compared as a whole and only their case is ignored, so a trailing blank, a prefix
    // or an extra character makes a near miss.
    Case const cases[] = {
        {"not known yet", {}, {false, false, false}},
        {"a preview", {.live = false}, {true, true, true}},
        {"an empty list, even in a preview", {.live = false, .owned_codes = Codes{}}, {false, false, false}},
        {"lower case", {.owned_codes = Codes{"s2", "w3"}}, {true, false, true}},
        {"near misses", {.owned_codes = Codes{"S2 ", "S", "s1x", ""}}, {false, false, false}},
    };
    for (auto const& c : cases)
        EXPECT_EQ(GamesPicker(c.start, start).owned_flags(), c.owned) << c.name;
}

TEST(GamesPicker, StartsOnTheFirstOwnedGame)
{
    // W3 is listed first on purpose: the product order decides which game is selected, not the
    // order of the codes.
    GamesPicker const picker({.owned_codes = Codes{"W3", "S1"}}, start);
    EXPECT_EQ(picker.selected, Remastered);
    EXPECT_THAT(picker.card_states, ElementsAre(NoAccount, Idle, Idle));
    EXPECT_EQ(picker.previous_card_states, picker.card_states);
}

TEST(GamesPicker, SelectionSkipsGamesNotOwnedAndStopsAtTheEnds)
{
    GamesPicker picker({.owned_codes = Codes{"S2", "W3"}}, start);
    // Returns the state after the step, so that a step without effect shows up as an unchanged
    // tuple, time included.
    auto const after = [&picker](int step, Duration at) {
        picker.move_selection(step, start + at);
        return std::tuple(picker.previous, picker.selected, picker.selection_changed_at - start);
    };
    EXPECT_EQ(after(-1, 1s), std::tuple(StarCraft2, StarCraft2, 0s));
    EXPECT_EQ(after(+1, 2s), std::tuple(StarCraft2, Warcraft3, 2s));
    // The time stays at 2 s rather than 3 s, because a step beyond the last card selects nothing.
    EXPECT_EQ(after(+1, 3s), std::tuple(StarCraft2, Warcraft3, 2s));
    EXPECT_EQ(after(-1, 4s), std::tuple(Warcraft3, StarCraft2, 4s));
}

TEST(GamesPicker, SettingTheSameCardStateDoesNotRestartItsAnimation)
{
    GamesPicker picker({.live = false}, start);
    picker.set_card_state(Remastered, Connecting, start + 1s);
    picker.set_card_state(Remastered, Connecting, start + 2s);
    // If the second call weren't ignored, the previous state would be `Connecting` and the time 2
    // s.
    EXPECT_EQ(picker.previous_card_states[1], Idle);
    EXPECT_EQ(picker.card_changed_at[1], start + 1s);
}

} // namespace
} // namespace app
