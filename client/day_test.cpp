/*
 * Takes one installed client through a whole day with three games: chat in each, a Live link, a
 * restart of the realm, a sign-out and a second user. The fixture speaks for the residents from
 * the realm's side and for the user through the window, then polls the realm, the published page
 * and the client's folder for the outcome. The steps build on one another, since the link, the
 * shown game and the stored files carry over from one to the next.
 */
#include "app/uplink/testing/watched_service.h"
#include "client/testing/game_window.h"
#include "client/testing/installed_client.h"
#include "client/testing/viewer_window.h"
#include "system/files.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace client {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;
using toolkit::Point;
using toolkit::VirtualDisplay;
using enum ProductKind;

// Positions in a window of the initial size; those in the settings are for StarCraft II.
constexpr Point settings_frame{400, 88};
constexpr Point live_page{250, 326}, live_switch{460, 344}, copy_button{966, 392};
constexpr Point sign_out_button{988, 17};

/// Adds the game to the words, so that a line of one game is never mistaken for another game's.
std::string line_in(ProductKind game, std::string_view words)
{
    return fmt::format("{} in {}", words, program_code(game));
}

struct OneDay : testing::Test, realm::QuietRealm {
    OneDay() : QuietRealm({all_products.begin(), all_products.end()}) {}

    // Speaks from the realm's side in the public channel of the game. Each game has a world of its
    // own, and Kestrel must be present in it.
    void kestrel_says(ProductKind game, std::string_view words)
    {
        auto const line = line_in(game, words);
        if (game == StarCraft2) {
            resident_says("Kestrel", line);
        } else if (game == Remastered) {
            auto const console = realm->scr_world().stage();
            console->say(*console->find("Kestrel"), line);
        } else {
            auto const hall = realm->wc3_world().stage();
            hall->say(hall->player(realm::resident_named("Kestrel")), hall->channels().front(), line);
        }
    }

    // StarCraft II is asked for the user's name, the other two games for any member with a link.
    // For those two, a previous user who hasn't left yet would pass for the new one, which is why
    // `sign_out` waits for the leave.
    bool user_is_in(ProductKind game)
    {
        if (game == StarCraft2)
            return is_in(user, sc2::ConversationKey::general());
        if (game == Remastered)
            return std::ranges::any_of(realm->scr_world().stage()->public_channel().members, &realm::ScrPlayer::link);
        return std::ranges::any_of(realm->wc3_world().stage()->channels().front().members, &realm::Wc3Player::link);
    }

    void await_user_everywhere()
    {
        for (auto const game : all_products)
            VirtualDisplay::wait_for(line_in(game, user), [&] { return user_is_in(game); });
    }

    void user_says(GameWindow& game, std::string_view words)
    {
        auto const line = line_in(game.product, words);
        game.say(line);
        game.await_line(user + ": " + line);
        // Remastered shows the user's own line even if the line was not sent.
        VirtualDisplay::wait_for("the realm to hear " + line, [&] { return has_heard(line); });
    }

    /// Switches the Live link on and returns its address.
    std::string switch_live_on(GameWindow& game)
    {
        display.key("ctrl+comma");
        game.await_lit("the settings", settings_frame);
        // Clicks again until the page's entry has the expected colour, since a click that comes
        // too early has no effect.
        VirtualDisplay::wait_for("the switch's page", [&] {
            display.click(game.window, live_page);
            return display.pixel(game.window, {150, live_page.y}) == toolkit::rgb(0x6bc2f2);
        });
        // Clicked only once, after the page is known to be open, because a second click would turn
        // the switch back.
        display.click(game.window, live_switch);
        // Repeats the copying until the clipboard holds an address of the realm's Live service.
        VirtualDisplay::wait_for("the link", [&] {
            display.click(game.window, copy_button);
            return display.clipboard().starts_with(realm->live().endpoint());
        });
        display.key("Escape");
        return display.clipboard();
    }

    static void await_published(std::string const& link, std::string const& line)
    {
        VirtualDisplay::wait_for(line + " on the page",
                                 [&] { return app::WatchedService::page(link).find(line) != std::string::npos; });
    }

    // Waits until the client has noticed the loss in every game before the new realm starts.
    // Otherwise, a later check could refer to a connection that was about to end.
    void restart_realm()
    {
        realm.reset();
        for (auto const game : all_products)
            client.await_trace(fmt::format("[{}] connection ended", program_code(game)));
        start_realm();
    }

    /// The stored files that would sign the user in without a password.
    std::vector<std::string> stored_credentials() const
    {
        std::vector<std::string> found;
        // Three files of web credentials and Warcraft III's cookie, hence the four that the test
        // expects while a user is signed in.
        for (auto const* name : {"web-credentials-S2.bin", "web-credentials-S1.bin", "web-credentials-W3.bin",
                                 "WC3/wc3-offline-cookie.bin"})
            if (files::exists(client.user_folder() / name))
                found.push_back(name);
        return found;
    }

    // The button is on the games list, so any game must be left first. `user` must still hold the
    // old name here, because the wait for the leave looks for it.
    void sign_out()
    {
        VirtualDisplay::wait_for("the sign-out", [this] {
            display.click(client.window(), sign_out_button, 2);
            return stored_credentials().empty();
        });
        for (auto const game : all_products)
            VirtualDisplay::wait_for(line_in(game, "the user's leave"), [&] { return !user_is_in(game); });
    }

    // Searches the contents of the files, not their names. Folders and other entries that can't be
    // read as text count as empty.
    void expect_no_trace_of(std::string const& name) const
    {
        for (auto const& entry : std::filesystem::recursive_directory_iterator(client.user_folder()))
            EXPECT_EQ(files::read_text(entry).value_or("").find(name), std::string::npos) << entry;
    }

    std::string user = "Mira";
    // Constructed after the realm, whose profile file it gets through the environment.
    InstalledClient client{{{"OMBRIVANTEL_SERVICE_PROFILE", realm->profile_file()}}};
    VirtualDisplay& display = client.display();
};

TEST_F(OneDay, ChatsInAllGamesThroughARealmRestartAndAChangeOfUser)
{
    client.start();
    EXPECT_EQ(client.owner_of_window().program(), client.client());
    client.sign_in(user);
    await_user_everywhere();
    // `switch_live_on` recognises the link by how it starts, so the clipboard begins with a text
    // that can't match.
    display.set_clipboard("nothing yet");

    GameWindow starcraft2(client, StarCraft2), remastered(client, Remastered), warcraft(client, Warcraft3);
    starcraft2.enter();
    auto const link = switch_live_on(starcraft2);

    GameWindow* shown = &starcraft2;
    // Only one game is shown at a time, so the current one has to be left before the next is
    // entered. `shown` must always point to the game on the screen.
    auto const turn_to = [&](GameWindow& game) {
        shown->leave();
        (shown = &game)->enter();
    };
    // StarCraft II is shown at first and comes last here. Each game thus gets Kestrel's first line
    // while another game is on the screen, and must still publish it and show it later.
    for (auto* const game : {&remastered, &warcraft, &starcraft2}) {
        kestrel_says(game->product, "anybody there");
        await_published(link, "Kestrel: " + line_in(game->product, "anybody there"));
        turn_to(*game);
        game->await_line("Kestrel: " + line_in(game->product, "anybody there"));

        user_says(*game, "good morning");
        kestrel_says(game->product, "there you are");
        game->await_line("Kestrel: " + line_in(game->product, "there you are"));
        await_published(link, "Mira: " + line_in(game->product, "good morning"));
    }

    client.open_viewer();
    viewer_window::select_sent_line(display, line_in(StarCraft2, "good morning"));
    client.window();

    restart_realm();
    // StarCraft II is the game on the screen after the loop, so the reconnection is requested
    // there. The wait that follows covers all three games.
    starcraft2.reconnect();
    await_user_everywhere();
    for (auto* const game : {&remastered, &warcraft, &starcraft2}) {
        turn_to(*game);
        user_says(*game, "good evening");
    }

    EXPECT_THAT(stored_credentials(), testing::SizeIs(4));
    shown->leave();
    sign_out();

    // Changed only after `sign_out`, which needed the old name.
    user = "Rhea";
    client.sign_in(user);
    await_user_everywhere();
    (shown = &starcraft2)->enter();
    for (auto* const game : {&remastered, &warcraft, &starcraft2}) {
        turn_to(*game);
        user_says(*game, "my first words");
        // The new user must see her own line, and nothing that the previous user said or was
        // called.
        EXPECT_THAT(game->lines_in_view(), AllOf(HasSubstr("my first words"), Not(HasSubstr("Mira"))));
    }
    // Rhea has spoken in all games by now, so her name would be on the first user's page if the
    // old link were still fed. Her own link is switched on only afterwards and must have another
    // address.
    EXPECT_THAT(app::WatchedService::page(link), Not(HasSubstr("Rhea")));
    EXPECT_NE(switch_live_on(starcraft2), link);
    expect_no_trace_of("Mira");

    shown->leave();
    sign_out();
    client.sign_in_page();
    // The sign-in page has to appear after a restart too, which shows that nothing on disk signs
    // Rhea in again.
    client.restart();
    client.sign_in_page();
    client.quit();
    EXPECT_THAT(stored_credentials(), testing::IsEmpty());
    expect_no_trace_of("Rhea");
}

} // namespace
} // namespace client
