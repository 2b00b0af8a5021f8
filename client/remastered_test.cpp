#include "client/testing/running_client.h"
#include "realm/testing/quiet_realm.h"

#include <gtest/gtest.h>

#include <atomic>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;

// Places in the Remastered window at its first size.
constexpr Point account_avatars_edge{1025, 21};
constexpr Point composer{500, 742};
constexpr Point composer_edge{500, 757};
constexpr Point start_of_the_last_line{131, 676};
constexpr Point end_of_the_last_line{800, 676};
constexpr Point first_member{1000, 172};
constexpr Point first_members_edge{1000, 153};
constexpr Point second_members_dot{1132, 213};
constexpr Point friends_button{1130, 742};
constexpr Point friends_panel_frame{950, 261};
constexpr Point first_friend{950, 388};
constexpr Point whisper_box_edge{1000, 647};
constexpr Point account_button{1015, 21};
constexpr Point account_card_edge{738, 120};
constexpr Point games_list_item{884, 195};
constexpr Point reconnect_button{670, 466};

constexpr Point starcraft2_account_button{21, 21};
constexpr Point starcraft2_games_list_item{150, 195};

/// Like the edges of what is lit or focused.
bool is_bright_red(toolkit::Color color)
{
    auto const red = color.rgba >> 24;
    auto const blue = color.rgba >> 8 & 0xff;
    return red > 120 && red > 2 * blue;
}

struct RealmWithAllGames : realm::QuietRealm {
    RealmWithAllGames()
    {
        realm->front_door().follow({});
        realm->scr_world().intercept([this](realm::ClassicLink&, classic::ClassicFrame const& request) {
            if (request.header.method == classic::method::send_whisper)
                whispered = true;
            return false;
        });
    }
    ~RealmWithAllGames() { realm.reset(); }

    std::atomic<bool> whispered = false;
};

struct RealRemastered : testing::Test, RealmWithAllGames {
    RealRemastered()
    {
        client.sign_in("Mira");
        client.await_trace("[S1] friends snapshot");
        window = client.window();
        display.set_clipboard("nothing yet");
        enter();
    }

    auto scr_stage() { return realm->scr_world().stage(); }

    void await_red(
        std::string_view what, Point place, std::function<void()> const& attempt = [] {})
    {
        VirtualDisplay::wait_for(what, [&] {
            attempt();
            return is_bright_red(display.pixel(window, place));
        });
    }

    /// From the games list.
    void enter()
    {
        display.move(window, start_of_the_last_line);
        await_red("the console", account_avatars_edge, [&] { display.key("2"); });
    }

    void focus_the_composer()
    {
        await_red("the composer's focus", composer_edge, [&] { display.click(window, composer); });
    }

    void say(std::string const& line)
    {
        focus_the_composer();
        client.say(line);
    }

    void kestrel_says(std::string const& line)
    {
        auto const stage = scr_stage();
        stage->say(*stage->find("Kestrel"), line);
    }

    /// Selects and copies the last line until it holds the text.
    void await_line(std::string const& text)
    {
        VirtualDisplay::wait_for("the line " + text, [&] {
            display.move(window, end_of_the_last_line);
            display.press();
            display.move(window, {400, end_of_the_last_line.y});
            display.move(window, start_of_the_last_line);
            display.release();
            display.key("ctrl+c");
            return display.clipboard().find(text) != std::string::npos;
        });
    }

    RunningClient client{{{"OMBRIVANTEL_SERVICE_PROFILE", realm->profile_file()}}};
    VirtualDisplay& display = client.display();
    RunningClient::WindowId window;
};

TEST_F(RealRemastered, AnEveningAtTheConsole)
{
    say("good evening");
    await_line("Mira: good evening");
    kestrel_says("and to you");
    await_line("Kestrel: and to you");
    say("/me bows");
    await_line("* Mira bows");
    say("/away");
    await_line("marked as being away.");

    display.move(window, first_member);
    display.type("kestr");
    display.key("Down");
    await_red("the selection", first_members_edge);
    EXPECT_LT(display.pixel(window, second_members_dot).rgba >> 24, 40) << "nobody else is listed";

    display.click(window, friends_button);
    await_red("the friends panel", friends_panel_frame);
    await_red("the conversation", whisper_box_edge, [&] { display.click(window, first_friend); });
    client.say("psst");
    VirtualDisplay::wait_for("the whisper", [&] { return whispered.load(); });
    display.key("Escape");

    focus_the_composer();
    display.click(window, account_button);
    await_red("the account card", account_card_edge);
    display.click(window, games_list_item);
    VirtualDisplay::wait_for("StarCraft II", [&] {
        display.key("1");
        display.move(window, {composer.x, 737});
        return is_bright_blue(display.pixel(window, {composer.x, 716}));
    });
    kestrel_says("while you were out");
    auto const without_the_card = display.pixel(window, starcraft2_games_list_item);
    display.click(window, starcraft2_account_button);
    VirtualDisplay::wait_for("its account card",
                             [&] { return display.pixel(window, starcraft2_games_list_item) != without_the_card; });
    display.click(window, starcraft2_games_list_item);
    enter();
    await_line("Kestrel: while you were out");

    say("/join Den");
    VirtualDisplay::wait_for("the join", [&] { return scr_stage()->channel("Den").members.size() == 1; });
}

TEST_F(RealRemastered, GoesOnAfterALostConnectionWithWhatWasTyped)
{
    focus_the_composer();
    display.type("as I was saying");
    realm->cut_connections();
    VirtualDisplay::wait_for("the second sign-in", [&] {
        display.click(window, reconnect_button);
        return client.times_traced("[S1] friends snapshot") >= 2;
    });
    say("");
    await_line("Mira: as I was saying");
}

} // namespace
} // namespace client
