#include "client/testing/game_window.h"
#include "realm/sc2/directory.h"
#include "realm/testing/quiet_realm.h"
#include "system/strings.h"
#include "system/testing/results.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <random>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;
using Words = std::vector<std::string>;

/// Reads a setting from the environment. One wave takes about twenty seconds, and this command runs for half an hour in
/// each game:
/// `STORM_SEED=7 STORM_WAVES=90 build/release/bin/client_test --gtest_filter='*Storm*'`
unsigned setting(char const* name, unsigned usual)
{
    auto const chosen = Environment::of_process().get(name);
    return chosen ? strings::parse_integer<unsigned>(*chosen).value() : usual;
}

constexpr int batches_per_wave = 5;
constexpr int actions_per_batch = 10;

/// Clicks that, one after the other, open something or move the focus. The positions are for a window of the initial
/// size.
using ClickPath = std::vector<Point>;

constexpr Point composer{500, 740};

PerProduct<std::vector<ClickPath>> const click_paths{{
    {{{21, 21}}, {{130, 21}}, {{205, 21}}, {{249, 21}}, {composer}, {{1040, 172}}, {{1130, 737}, {950, 388}}},
    {{{935, 21}}, {composer}, {{1000, 172}}, {{1130, 742}, {950, 388}}, {{1130, 742}, {950, 388}, {1000, 660}}},
    {{{935, 21}}, {{130, 21}}, {{206, 21}}, {{254, 21}}, {composer}, {{1091, 745}}, {{1141, 745}, {950, 392}}},
}};

// Random clicks avoid the title bar, which moves and closes the window, and signs out.
constexpr toolkit::Rect below_the_title_bar{6, 44, 1168, 730};
/// Random clicks avoid the quit buttons: in the warning about a lost connection, and in the menu on the games list.
constexpr toolkit::Rect quit_buttons[] = {{420, 440, 170, 50}, {6, 145, 230, 55}};

Words const keys{"Escape", "Escape", "Return", "Tab",    "BackSpace", "Up",     "Down",   "Left",   "Right",     "Home",
                 "End",    "Prior",  "Next",   "ctrl+a", "ctrl+c",    "ctrl+v", "ctrl+x", "ctrl+z", "ctrl+comma"};
Words const texts{"good evening", "/w Kestrel psst", "/join Den", "/away", "kes", "@", "/"};

constexpr auto message = "have you seen https://example.org/, Mira?";
constexpr int event_kinds = 50; ///< Most of them are chat lines.

void send_event(realm::Stage& stage, int kind)
{
    auto &kestrel = stage.named("Kestrel"), &mira = stage.named("Mira");
    auto& general = stage.channel(sc2::ConversationKey::general());
    switch (kind) {
    case 0: return stage.enter(kestrel, general);
    case 1: return stage.leave(kestrel, general);
    case 2: return stage.put_out(mira, general, 0);
    case 3: return void(stage.whisper(kestrel, mira, message));
    case 4: return void(stage.invite_to_party(kestrel, mira));
    case 5: return stage.invite_to_club(mira, realm::club_id::war_council);
    default: return stage.say(kestrel, general, message);
    }
}

void send_event(realm::ScrStage& stage, int kind)
{
    auto &kestrel = *stage.find("Kestrel"), &mira = stage.player_of(realm::account_named("Mira"));
    switch (kind) {
    case 0: return stage.enter(kestrel, stage.public_channel());
    case 1: return stage.leave(kestrel);
    case 2: return stage.throw_out(mira);
    case 3: return stage.whisper_by_name(kestrel, mira, message);
    case 4: return stage.emote(kestrel, message);
    case 5: return stage.announce(mira, scr::ScrChatKind::Alert, message);
    default: return stage.say(kestrel, message);
    }
}

void send_event(realm::Wc3Stage& stage, int kind)
{
    auto &kestrel = stage.player(realm::resident_named("Kestrel")), &mira = stage.player(realm::account_named("Mira"));
    auto& square = stage.channels().front();
    switch (kind) {
    case 0: return stage.enter(kestrel, square);
    case 1: return stage.leave(kestrel, square);
    case 2: return stage.put_out(mira, square);
    case 3: return stage.whisper(kestrel, mira, message);
    case 4: return stage.set_clan_tag(kestrel, stage.clan_members().size() % 2 ? "" : stage.clan().tag);
    case 5: return stage.set_message_of_the_day(message);
    default: return stage.say(kestrel, square, message);
    }
}

/// Random keys, clicks and chat events without a pause, even during animations. The account owns one game, so that the
/// games list leads to no other.
struct Storm : testing::TestWithParam<ProductKind>, realm::QuietRealm {
    Storm() : QuietRealm({GetParam()}) { client.sign_in("Mira"); }

    int below(float limit) { return std::uniform_int_distribution(0, static_cast<int>(limit) - 1)(chance); }
    auto const& one_of(auto const& choices) { return choices[static_cast<std::size_t>(below(std::size(choices)))]; }

    Point anywhere()
    {
        auto const& area = below_the_title_bar;
        Point const place{area.x + below(area.w), area.y + below(area.h)};
        bool const quits =
            std::ranges::any_of(quit_buttons, [&](auto const& button) { return button.contains(place); });
        return quits ? anywhere() : place;
    }

    /// Random actions as arguments for `xdotool`.
    Words random_actions()
    {
        Words words{"windowactivate", "--sync", game.window.number};
        auto const add = [&words](Words const& more) { words.insert(words.end(), more.begin(), more.end()); };
        auto const move = [&](Point to) {
            add({"mousemove", "--window", game.window.number, fmt::format("{}", to.x), fmt::format("{}", to.y)});
        };
        auto const at = [&](Point place, Words const& action) {
            move(place);
            add(action);
            // Two quick clicks on a title bar would maximise the window.
            add({"sleep", fmt::format("{}", (place.y < below_the_title_bar.y ? 500 : below(150)) / 1000.0)});
        };
        for (int action = 0; action < actions_per_batch; ++action) {
            switch (below(10)) {
            case 0:
                at(anywhere(), {"mousedown", "1"});
                at(anywhere(), {"mouseup", "1"});
                break;
            case 1: at(anywhere(), {"click", one_of(Words{"1", "3", "4", "5"})}); break;
            case 2: at(anywhere(), {"type", "--args", "1", one_of(texts)}); break;
            // Uses the menu, except for the items that open a window or quit.
            case 3: at(anywhere(), {"key", "F10", "Down", "Down", one_of(Words{"Down", "Escape"}), "Return"}); break;
            case 4:
            case 5: at(anywhere(), {"key", one_of(keys)}); break;
            default:
                for (auto const place : one_of(click_paths[index_of(GetParam())]))
                    at(place, {"click", "1"});
                at(anywhere(), {"type", "--args", "1", one_of(texts)});
                at(anywhere(), {"key", one_of(Words{"Escape", "Return"})});
            }
        }
        return words;
    }

    void run_batch()
    {
        auto batch = client.display().start({.program = "xdotool", .arguments = random_actions()});
        do
            send_event();
        while (!batch.wait(std::chrono::milliseconds(below(100))));
        if (auto const status = client.process().wait(0s))
            throw std::runtime_error(fmt::format("the client has ended with status {}", *status));
    }

    void send_event()
    {
        auto const kind = below(event_kinds);
        switch (GetParam()) {
        case ProductKind::StarCraft2: return client::send_event(*stage(), kind);
        case ProductKind::Remastered: return client::send_event(*realm->scr_world().stage(), kind);
        case ProductKind::Warcraft3: return client::send_event(*realm->wc3_world().stage(), kind);
        }
    }

    std::mt19937 chance{setting("STORM_SEED", 1)};
    RunningClient client{{{"OMBRIVANTEL_SERVICE_PROFILE", realm->profile_file()}}};
    GameWindow game{client, GetParam()};
};

TEST_P(Storm, ClientSurvivesRandomInputAndLostConnections)
{
    game.await_session();
    game.come_back();
    for (unsigned wave = 0; wave < setting("STORM_WAVES", 1); ++wave) {
        SCOPED_TRACE(wave);
        for (int batch = 0; batch < batches_per_wave; ++batch)
            run_batch();
        realm->cut_connections();
        run_batch();

        auto const line = fmt::format("still here after wave {}", wave);
        VirtualDisplay::wait_for(line, [&] {
            if (has_heard(line))
                return true;
            game.come_back();
            client.display().key("ctrl+a");
            client.say(line);
            // If the last tab is closed, the user is in no channel and the line isn't sent. The next attempt needs a
            // channel.
            client.display().key("Escape");
            client.display().key("ctrl+a");
            client.say("/join The Tavern");
            return false;
        });
    }
    client.display().key("ctrl+q");
    EXPECT_EQ(must(client.process().wait(VirtualDisplay::patience)), 0);
}

INSTANTIATE_TEST_SUITE_P(Games, Storm, testing::ValuesIn(all_products),
                         [](auto const& info) { return std::string(program_code(info.param)); });

} // namespace
} // namespace client
