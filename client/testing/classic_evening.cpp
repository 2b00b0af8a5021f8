/*
 * Plays a user in one classic game's window through pointer, keyboard and clipboard, and judges
 * the outcome by pixels, copied text, the client's trace and what the realm receives. The
 * constructor signs in and enters the game, and the longer scenes return to it before they end.
 * Waits such as `await_lit` repeat their input until its effect shows, so an attempt passed to
 * them must bear repetition.
 */
#include "client/testing/classic_evening.h"

namespace client {

using toolkit::Point;
using toolkit::VirtualDisplay;

namespace {

constexpr Point composer{500, 742};
constexpr Point starcraft2_composer_edge{500, 716};
constexpr Point starcraft2_account_button{21, 21};
constexpr Point starcraft2_games_list_item{150, 195};

} // namespace

// The handlers go in before the sign-in, so that no whisper of this session can pass them.
ClassicEvening::ClassicEvening(ClassicPlaces places)
    : QuietRealm({all_products.begin(), all_products.end()}), places_(places)
{
    // The handlers set a member of this class through `this`, and members go before the base class
    // and its realm do. The destructor therefore resets the realm first.
    auto const hear_whispers = [this](realm::ClassicLink&, classic::ClassicFrame const& request) {
        if (request.header.method == classic::method::send_whisper)
            whispered_ = true;
        return false;
    };
    realm->scr_world().intercept(hear_whispers);
    realm->wc3_world().intercept(hear_whispers);

    client.sign_in("Mira");
    client.await_trace(places_.signed_in);
    window = client.window();
    display.set_clipboard("nothing yet");
    enter();
}

void ClassicEvening::enter()
{
    display.move(window, places_.start_of_the_last_line);
    await_lit("the game's window", places_.landmark, [this] { display.key(places_.key); });
}

bool ClassicEvening::is_lit(Point place)
{
    // Red is the top byte, blue the third. 0xffc040ff has red 255 and blue 64, and 255 exceeds
    // both 120 and 124, so it is lit. White fails, as 255 is not above 315.
    auto const color = display.pixel(window, place).rgba;
    auto const red = color >> 24, blue = color >> 8 & 0xff;
    return red > 120 && red > blue + 60;
}

void ClassicEvening::await_lit(std::string_view what, Point place, std::function<void()> const& attempt)
{
    VirtualDisplay::wait_for(what, [&] {
        attempt();
        return is_lit(place);
    });
}

void ClassicEvening::focus_the_composer()
{
    await_lit("the composer's focus", places_.composer_edge, [this] { display.click(window, composer); });
}

void ClassicEvening::say(std::string const& line)
{
    focus_the_composer();
    client.say(line);
}

void ClassicEvening::await_line(std::string const& text, std::function<void()> const& attempt)
{
    auto const start = places_.start_of_the_last_line;
    VirtualDisplay::wait_for("the line " + text, [&] {
        attempt();
        // Selects backwards, from x 800 to the line's start. If the copy takes nothing, the
        // clipboard keeps its old text and the next round tries again.
        display.move(window, {800, start.y});
        display.press();
        display.move(window, {400, start.y});
        display.move(window, start);
        display.release();
        display.key("ctrl+c");
        return display.clipboard().find(text) != std::string::npos;
    });
}

void ClassicEvening::whisper_to_a_friend(Point friends_button, Point panel_frame, Point first_friend,
                                         Point whisper_box_edge)
{
    display.click(window, friends_button);
    await_lit("the friends panel", panel_frame);
    await_lit("the conversation", whisper_box_edge, [&] { display.click(window, first_friend); });
    client.say("psst");
    VirtualDisplay::wait_for("the whisper", [this] { return whispered_.load(); });
    display.key("Escape");
    focus_the_composer();
}

void ClassicEvening::visit_starcraft2(std::function<void()> const& meanwhile)
{
    VirtualDisplay::wait_for("StarCraft II", [this] {
        display.key("1");
        display.move(window, {composer.x, 737});
        return is_bright_blue(display.pixel(window, starcraft2_composer_edge));
    });
    meanwhile();
    // The open card changes the colour at this point, so the colour must be read before the click
    // to have something to compare with.
    auto const without_the_card = display.pixel(window, starcraft2_games_list_item);
    display.click(window, starcraft2_account_button);
    VirtualDisplay::wait_for("its account card",
                             [&] { return display.pixel(window, starcraft2_games_list_item) != without_the_card; });
    display.click(window, starcraft2_games_list_item);
    enter();
}

void ClassicEvening::lose_and_regain_the_connection()
{
    // Counted before the cut, so that a quick new sign-in cannot slip into the old count.
    auto const before = client.times_traced(places_.signed_in);
    realm->cut_connections();
    VirtualDisplay::wait_for("the second sign-in", [&] {
        display.click(window, places_.reconnect_button);
        return client.times_traced(places_.signed_in) > before;
    });
}

void ClassicEvening::say_across_a_lost_connection(std::string const& line)
{
    focus_the_composer();
    display.type(line);
    // This copy lacks the "Mira: " prefix, so it cannot satisfy the `await_line` below.
    VirtualDisplay::wait_for("the last letter", [&] {
        display.key("ctrl+a");
        display.key("ctrl+c");
        return display.clipboard() == line;
    });
    display.key("End");
    lose_and_regain_the_connection();
    // The window learns of the sign-in a moment after the trace, and Enter does nothing until then.
    await_line("Mira: " + line, [this] { say(""); });
}

} // namespace client
