/*
 * Tests whole cards and their single text lines through what a test window shows. `at_rest`
 * computes the visual of a settled state, and `lines_of` draws the availability and the account
 * line below each other. Reading a window puts " | " between separate texts, so the expected
 * strings also fix the order of the pieces and where one ends.
 */
#include "ui/products/game_card/card.h"

#include "toolkit/testing/test_window.h"
#include "ui/products/game_card/lines.h"

#include <gtest/gtest.h>

namespace ui::game_card {
namespace {

using namespace toolkit;
using enum GameCardState;
using enum ProductKind;

GameCardVisual at_rest(GameProduct const& game, GameCardState state)
{
    // The same state is passed twice, so there is no change between states to animate.
    return GameCardVisual::compute(game, state, state, {}, {});
}

TEST(GameCard, ShowsEachStateInTheStyleOfItsGame)
{
    struct Case {
        ProductKind product;
        GameCardState state;
        char const* texts;
        // Whether the card asks for further frames. The sweep does so while connecting, and the
        // ember does so at the start of a lost connection.
        bool moves;
    };
    constexpr Case cases[] = {
        {StarCraft2, Idle, "STARCRAFT II | <OWLS> | Marrow · Americas | CONNECT", false},
        {StarCraft2, Connected, "STARCRAFT II | CONNECTED | Nightwatch · 1 online · 32 ms | ENTER | ↵", false},
        {Remastered, Connecting, "STARCRAFT: REMASTERED | Logon · SID_AUTH_INFO | [ CONNECTING… ]", true},
        {Warcraft3, NoAccount, "Warcraft III: Reforged | No profile on this network yet | Sign In", false},
        {Warcraft3, Unreachable, "Warcraft III: Reforged | SIGNAL LOST | Unreachable · retrying in 0:07 | Retry Now",
         true},
    };
    for (auto const& c : cases) {
        TestWindow window([c](Window&) {
            auto const& game = game_product(c.product);
            return compose(game, at_rest(game, c.state), list_card_metrics);
        });
        EXPECT_EQ(window.read(), c.texts);
        EXPECT_EQ(window.wants_frame(), c.moves) << c.texts;
    }
}

TEST(GameCard, TitleCaseKeepsSpacesAndKnowsUnicode)
{
    EXPECT_EQ(title_case_words(" NOT  OWNED"), " Not  Owned");
    EXPECT_EQ(title_case_words("ßA ÉCRAN…"), "SSa Écran…");
}

/// The two lines of a StarCraft II card, in a column as wide as the card's.
TestWindow lines_of(GameCardInfo info)
{
    // `info` is copied, but its `texts` is a pointer. The texts must outlive the window, so the
    // tests hold them in named variables.
    return TestWindow([info](Window&) {
        auto const& game = game_product(StarCraft2);
        return div()
            .w(220)
            .child(availability_line(game, info, at_rest(game, info.card_state), {}).id("availability"))
            .child(region_line(game, info, {}).id("identity"));
    });
}

TEST(GameCardLines, ShowTheStateOfTheSession)
{
    // A stage comes before the channel, and a step without a stage text is left out, as the last
    // case shows.
    std::pair<GameCardTexts, char const*> const cases[] = {
        {{.channel_name = "General", .stage_text = "Joining chat", .stage_step = "Step 4 of 4"},
         "Joining chat · Step 4 of 4"},
        {{.stage_text = "No route"}, "No route"},
        {{.online_count = 1200, .channel_name = "General", .stage_step = "Step 4 of 4"}, "→ General | · 1200 online"},
    };
    for (auto const& [texts, line] : cases)
        EXPECT_EQ(lines_of({.texts = &texts}).read("availability"), line);
    EXPECT_EQ(lines_of({.owned = false}).read("availability"), "Not on this account");
}

TEST(GameCardLines, ShowTheClanTagOnlyOnce)
{
    // The first tag loses its doubled brackets and is then cut from the name. In the second case
    // the name has no space after the tag and stays whole, and region 4 adds no text. In the
    // third, nothing is left of the tag, so none is shown.
    std::pair<GameCardTexts, char const*> const cases[] = {
        {{.clan_tag = "<<OWL>>", .account_name = "<OWL> Wren", .region = 5}, "<OWL> | Wren | · China"},
        {{.clan_tag = "OWL", .account_name = "<OWL>Wren", .region = 4}, "<OWL> | <OWL>Wren"},
        {{.clan_tag = "<>", .account_name = "<> Wren", .region = 2}, "<> Wren | · Europe"},
    };
    for (auto const& [texts, line] : cases)
        EXPECT_EQ(lines_of({.texts = &texts}).read("identity"), line);
}

TEST(GameCardLines, ShowSampleTextsOnlyInPreviewsWithoutChangingHeight)
{
    float height = 0;
    {
        // The block ends the preview's window before the live one is opened. Only the height is
        // carried over.
        auto const preview = lines_of({.live = false, .card_state = Connected});
        EXPECT_EQ(preview.read(), "→ Nightwatch | · 24 online | <OWLS> | Marrow | · Americas");
        height = preview.bounds("identity").bottom();
    }
    auto const live = lines_of({.card_state = Connected});
    // Without texts a live card may show nothing but the separators between empty pieces.
    EXPECT_EQ(live.read().find_first_not_of(" |"), std::string::npos) << live.read();
    // Empty lines must be as high as filled ones, or the card would jump when the session's texts
    // arrive.
    EXPECT_EQ(live.bounds("identity").bottom(), height);
}

TEST(GameCardLines, LongNameLeavesRoomForTheRegion)
{
    GameCardTexts const texts{.clan_tag = "OWL", .account_name = std::string(60, 'W'), .region = 1};
    // Sixty wide letters cannot fit into 220, so the name has to shrink and the region must still
    // end inside. The extra half pixel allows for rounding.
    EXPECT_LE(lines_of({.texts = &texts}).text_bounds("Americas").right(), 220.5f);
}

} // namespace
} // namespace ui::game_card
