/*
 * Builds longer scenes in a classic game's window from the single steps of `GameWindow`. The
 * constructor enters the game, and each scene ends inside it again, so scenes can follow one
 * another.
 */
#include "client/testing/classic_game_window.h"

namespace client {

using toolkit::VirtualDisplay;

// `OwnerOfAllGames` must stay the first base: it creates the client and signs in, and `GameWindow`
// then takes its window from that client.
ClassicGameWindow::ClassicGameWindow(ProductKind game) : GameWindow(client, game)
{
    await_session();
    display.set_clipboard("nothing yet");
    enter();
}

void ClassicGameWindow::whisper_to_a_friend(Point friends_button, Point panel_frame, Point first_friend,
                                            Point whisper_box_edge)
{
    display.click(window, friends_button);
    await_lit("the friends panel", panel_frame);
    await_lit("the conversation", whisper_box_edge, [&] { display.click(window, first_friend); });
    client.say("psst");
    VirtualDisplay::wait_for("the whisper", [this] { return has_heard("psst"); });
    display.key("Escape");
    focus_the_composer();
}

void ClassicGameWindow::visit_starcraft2(std::function<void()> const& meanwhile)
{
    // Shares the client and its window with this object. Only the product differs, and with it the
    // places and the highlight colour.
    GameWindow starcraft2(client, ProductKind::StarCraft2);
    leave();
    starcraft2.enter();
    meanwhile();
    starcraft2.leave();
    enter();
}

void ClassicGameWindow::say_across_a_lost_connection(std::string const& line)
{
    focus_the_composer();
    display.type(line);
    VirtualDisplay::wait_for("the last letter", [&] {
        display.key("ctrl+a");
        display.key("ctrl+c");
        return display.clipboard() == line;
    });
    display.key("End");
    realm->cut_connections();
    reconnect();
    // `reconnect` returns a moment before the window shows the new session, and Enter does nothing until then.
    await_line("Mira: " + line, [this] { say(""); });
}

} // namespace client
