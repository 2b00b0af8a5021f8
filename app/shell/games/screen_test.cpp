/*
 * Drives the whole games screen in a test window through keys, clicks, hovering and passing time,
 * and reads back texts, bounds and recorded requests. The fixture owns the picker and the account,
 * which tests change directly between frames. The actions merely record what was asked for, so a
 * test that needs the effect of a refresh or a sign-out sets that state itself.
 */
#include "app/shell/games/screen.h"

#include "app/shell/games/motion.h"
#include "app/shell/games/steps.h"
#include "toolkit/testing/test_window.h"

#include <gmock/gmock.h>

namespace app::games_list {
namespace {

using namespace toolkit;
using testing::ElementsAre;
using testing::IsEmpty;
using enum ProductKind;
using Mode = GamesScreenMode;

// Cards share one name and differ by the product's index, so a card's id doesn't depend on which
// games are owned.
Id card(ProductKind game)
{
    return {"game-card", index_of(game)};
}

/// The games screen without the rest of the client. Records the actions that it calls in `requests`.
class GamesScreen : public testing::Test {
protected:
    void show(GamesPicker::Start start)
    {
        picker = GamesPicker(std::move(start), now());
        // This frame turns Hidden into Reveal and fixes its start time. Advancing by the full
        // length then leaves the picker in Idle, with its cards at rest.
        window.frame();
        window.advance(Mode::Reveal::length);
    }

    void show_all_games() { show({.owned_codes = {{"S2", "S1", "W3"}}}); }

    /// The label of a title bar control, without spaces. Each letter is a text element of its own.
    std::string label(Id control)
    {
        // Draws first, so that changes the test has just made to the picker or the account are in
        // the label.
        window.frame();
        auto letters = window.read(control);
        std::erase_if(letters, [](char c) { return c == ' ' || c == '|'; });
        return letters;
    }

    Element render(Window& host)
    {
        // Stands in for the client, which has to advance the mode before each render;
        // render_games_screen doesn't do it.
        advance_mode(picker, host.now());
        GamesActions const actions{
            .select_game = [this](ProductKind game, Instant) { requests.emplace_back(program_code(game)); },
            .refresh_games = [this] { requests.push_back("refresh"); },
            .press_sign_out = [this] { requests.push_back("sign out"); },
        };
        GamesContext const context{picker, host, account, actions};
        return games_wrapper(context, render_games_screen(context));
    }

    GamesPicker picker;
    AccountStanding account;
    std::vector<std::string> requests;
    // Declared last because its callback uses the members above, which are therefore built before
    // the window and destroyed after it.
    TestWindow window{[this](Window& host) { return render(host); }};
};

TEST_F(GamesScreen, SaysWhyItHasNoCards)
{
    // Without a list of codes the library is still being fetched. The second case has a list, but
    // no supported game in it.
    show({});
    EXPECT_EQ(window.read("games-row"), "SYNCING YOUR BATTLE.NET LIBRARY");
    show({.owned_codes = {{"D3"}}});
    EXPECT_EQ(window.read("games-row"), "NO SUPPORTED GAMES ON THIS ACCOUNT");
}

TEST_F(GamesScreen, LiveCardShowsNoSampleData)
{
    show({.owned_codes = {{"S2", "W3"}}});
    picker.card_texts[Warcraft3] = {.account_name = "Wren", .region = 2};
    window.frame();
    EXPECT_FALSE(window.has(card(Remastered)));
    EXPECT_THAT(window.read(card(Warcraft3)), testing::HasSubstr("Wren | · Europe"));
    // A game without a tag contributes "<" instead, a text that the screen doesn't show either.
    for (auto const& game : ui::GAME_PRODUCTS)
        for (auto const sample : {game.sample_account, game.sample_region, game.sample_channel, game.tag.value_or("<")})
            EXPECT_FALSE(window.shows(sample)) << sample;
}

TEST_F(GamesScreen, FitsEveryWindowDownToTheSmallest)
{
    show({.live = false});
    // The widths lie on both sides of the steps in the card sizes: 1030 and 876 are the narrowest
    // windows for their entries, 875 falls to the next one, and 860 is the smallest window.
    for (Size const size :
         {Size{1180, 780}, Size{1030, 600}, Size{1030, 540}, Size{876, 540}, Size{875, 540}, Size{860, 540}}) {
        SCOPED_TRACE(testing::Message() << size.w << " x " << size.h);
        window.resize(size.w, size.h);
        // The first and the last card at the same height mean that the row hasn't wrapped.
        EXPECT_EQ(window.bounds(card(Warcraft3)).y, window.bounds(card(StarCraft2)).y);
        EXPECT_LE(window.bounds(card(Warcraft3)).right(), size.w);
        EXPECT_GT(window.bounds("games-header").y, window.bounds("picker-titlebar").bottom());
        EXPECT_LT(window.bounds("games-hints").bottom(), size.h);
    }
}

TEST_F(GamesScreen, LongErrorIsFullyReadableInTheSmallestWindow)
{
    window.resize(860, 540);
    show_all_games();
    picker.set_card_state(Remastered, ui::GameCardState::Unreachable, now());
    auto const ending_shows = [this] {
        auto const ending = window.text_bounds("ending");
        // The width shows that the word isn't squeezed or cut, and the centre that it isn't
        // scrolled out of the error box.
        return ending.w > 20 && window.bounds("card-error").contains(ending.center());
    };

    picker.card_texts[Remastered].stage_text =
        "\"remastered_address\" is missing in the service profile /home/wren/.config/service-profile.conf ending";
    window.frame();
    EXPECT_TRUE(ending_shows());

    // A text too long for any card must scroll within its box rather than push the key hints out
    // of the window.
    picker.card_texts[Remastered].stage_text = std::string(2000, 'x') + " ending";
    window.frame();
    EXPECT_LT(window.bounds("games-hints").bottom(), 540);
    EXPECT_FALSE(ending_shows());
    window.wheel("card-error", 5000);
    EXPECT_TRUE(ending_shows());

    // At the start of entering, the distance flown is 0 and the scale 1. The flying card must
    // cover its place exactly, even in a row that another card's error has made higher.
    picker.mode = Mode::Entering{StarCraft2, now()};
    window.frame();
    EXPECT_EQ(window.bounds("games-flying-card"), window.bounds(card(StarCraft2)));
}

TEST_F(GamesScreen, KeysWorkWhileTheListStillAppears)
{
    // Doesn't use show(), which would wait until the cards have appeared.
    picker = GamesPicker({.live = false}, now());
    window.frame();
    // Traced: Enter opens S2, Right selects S1, Space opens it, 3 opens W3 and 4 does nothing. As
    // the recorded action leaves the selection at S1, the first Left goes to S2 and the second
    // stays there. Enter opens S2 and 2 opens S1.
    for (auto const* key : {"enter", "right", "space", "3", "4", "left", "left", "enter", "2"})
        window.key(key);
    EXPECT_THAT(requests, ElementsAre("S2", "S1", "W3", "S2", "S1"));
}

TEST_F(GamesScreen, HoverSelectsACardAndClickOpensIt)
{
    show_all_games();
    for (auto const game : {Warcraft3, Remastered, Warcraft3}) {
        window.hover(card(game));
        EXPECT_EQ(picker.hovered, game);
        EXPECT_EQ(picker.selected, game);
    }
    // Leaving the cards ends the hover but keeps the selection, so that the keys go on from the
    // last card.
    window.hover("games-header");
    EXPECT_EQ(picker.hovered, std::nullopt);
    EXPECT_EQ(picker.selected, Warcraft3);

    window.click(card(Remastered));
    window.click(ui::game_product(StarCraft2).palette_label);
    EXPECT_THAT(requests, ElementsAre("S1", "S2"));
}

TEST_F(GamesScreen, EscapeReversesTheEnteringAnimation)
{
    show_all_games();
    auto const resting = window.bounds(card(Remastered));
    picker.mode = Mode::Entering{StarCraft2, now()};
    // Half of the 1500ms after which Escape reverses everything, so the retreat starts at 0.5. The
    // flight has eased out far enough by now to be within 2 of the middle.
    window.advance(750ms);
    EXPECT_NEAR(window.bounds("games-flying-card").center().x, window.window().viewport().center().x, 2);

    window.key("escape");
    EXPECT_FALSE(window.has("games-flying-card"));
    // A card that isn't chosen sinks by up to 30, and half of that is left.
    EXPECT_EQ(window.bounds(card(Remastered)).y, resting.y + 15);
    EXPECT_FLOAT_EQ(picker_motion(picker, now()).chrome_opacity, 0.5f);

    window.advance(200ms);
    EXPECT_TRUE(picker.mode.is<Mode::Idle>());
    EXPECT_EQ(window.bounds(card(Remastered)), resting);
    // A finished retreat ends in Idle just like a finished entering, but must not count as one.
    EXPECT_FALSE(picker.entered);
}

TEST_F(GamesScreen, AsksForFramesOnlyWhileSomethingMoves)
{
    // Looks 1ms before the end and at the end itself, so an animation that stops early fails as
    // well as one that keeps asking for frames.
    auto const moves_for = [this](Duration time) {
        window.advance(time - 1ms);
        bool const moved = window.wants_frame();
        window.advance(1ms);
        return moved && !window.wants_frame();
    };
    show_all_games();
    EXPECT_FALSE(window.wants_frame());
    window.key("right");
    EXPECT_TRUE(moves_for(700ms));
    picker.set_card_state(Warcraft3, ui::GameCardState::Connected, now());
    EXPECT_TRUE(moves_for(2s));
    picker.sign_out_armed_at = now();
    EXPECT_TRUE(moves_for(3s));

    // An unreachable card stays in motion for longer than a connected one: it still wants frames
    // after 4s, but none after 8s.
    picker.set_card_state(Warcraft3, ui::GameCardState::Unreachable, now());
    window.frame();
    window.advance(4s);
    EXPECT_TRUE(window.wants_frame());
    window.advance(4s);
    EXPECT_FALSE(window.wants_frame());
}

TEST_F(GamesScreen, RefreshCountsTheGamesAndSaysWhenItIsDone)
{
    show_all_games();
    window.click("picker-refresh");
    // The click was only recorded, so the test starts the refresh of two games itself.
    picker.refresh_started_at = now();
    picker.refresh_total = 2;
    // More games remaining than the total must read as 0 done, not as a negative count.
    account.remaining = 3;
    EXPECT_EQ(label("picker-refresh"), "POLLING0/2");
    account.remaining = 1;
    EXPECT_EQ(label("picker-refresh"), "POLLING1/2");
    window.click("picker-refresh");

    account.remaining = 0;
    // Reading the label draws the frame that notices the end of the refresh, and the 800ms of the
    // message count from there. Clicks during the polling and the message are ignored, which
    // leaves a single request.
    EXPECT_EQ(label("picker-refresh"), "UPTODATE");
    window.advance(799ms);
    window.click("picker-refresh");
    window.advance(1ms);
    EXPECT_EQ(label("picker-refresh"), "REFRESH");
    EXPECT_THAT(requests, ElementsAre("refresh"));
}

TEST_F(GamesScreen, SignOutNeedsAnAccountAndStaysArmedForThreeSeconds)
{
    show_all_games();
    // No account is signed in yet, so the press isn't passed on.
    window.click("picker-sign-out");
    EXPECT_THAT(requests, IsEmpty());

    account = {.name = "Wren", .region = 3};
    EXPECT_EQ(label("picker-sign-out"), "SIGNOUT");
    EXPECT_EQ(window.read("picker-account"), "Wren | · Korea");
    window.click("picker-sign-out");
    picker.sign_out_armed_at = now();
    // The label holds until 2999ms and the second press still counts; at 3000ms the button is
    // disarmed.
    window.advance(2999ms);
    EXPECT_EQ(label("picker-sign-out"), "CONFIRM?");
    window.click("picker-sign-out");
    window.advance(1ms);
    EXPECT_EQ(label("picker-sign-out"), "SIGNOUT");
    EXPECT_THAT(requests, ElementsAre("sign out", "sign out"));
}

TEST_F(GamesScreen, AccountNameStaysVisibleUntilTheSignOutIsDone)
{
    show_all_games();
    picker.severing = {"Wren", 4, now()};
    // An account that is still starting counts as busy, so even 5s, far beyond the shortest time
    // of 600ms, don't end the severing.
    account.starting = true;
    window.advance(5s);
    EXPECT_EQ(label("picker-sign-out"), "SEVERING");
    EXPECT_EQ(window.read("picker-account"), "Wren");
    window.click("picker-sign-out");
    window.click("picker-refresh");
    EXPECT_EQ(window.cursor(), Cursor::Forbidden);
    EXPECT_THAT(requests, IsEmpty());

    // A new name ends the severing at once, although the account is still starting and the 600ms
    // don't matter.
    account = {.name = "Tobin", .starting = true};
    EXPECT_EQ(label("picker-sign-out"), "SIGNOUT");

    // With no name and nothing busy, just the shortest time is left: the old name goes at 600ms.
    account = {};
    picker.severing = {"Tobin", 1, now()};
    window.advance(599ms);
    EXPECT_TRUE(window.has("picker-account"));
    window.advance(1ms);
    EXPECT_FALSE(window.has("picker-account"));
}

TEST_F(GamesScreen, TheCloseButtonClosesTheWindow)
{
    window.click("close-window");
    EXPECT_FALSE(window.is_open());
}

} // namespace
} // namespace app::games_list
