/*
 * Turns user actions into input at fixed places of a game's window, and waits until a highlighted
 * pixel, the trace or the clipboard shows that they worked. The product given to the constructor
 * selects the places, the key and the highlight colour. `enter` starts from the games list and
 * `leave` returns there, while most other actions need the game to be open. The window is looked
 * up once, so the client must be running before a `GameWindow` is made.
 */
#include "client/testing/game_window.h"

namespace client {

using toolkit::Point;
using toolkit::VirtualDisplay;

namespace {

struct Places {
    std::string_view key;       ///< Enters the game from the games list.
    std::string_view signed_in; ///< Appears in the trace once for each session of the game.
    Point landmark;             ///< Highlighted while nothing covers the game's window.
    Point composer_edge;        ///< Highlighted while the composer has the focus.
    Point start_of_the_last_line;
    Point account_button;
    Point account_card_edge;
    Point games_list_item;
};

// `places_in` finds an entry by `index_of`, so the entries must keep the order of that index, with
// StarCraft II first.
constexpr PerProduct<Places> places{{
    {
        .key = "1",
        .signed_in = "account licenses:",
        .landmark = {130, 40}, // the first tab's underline
        .composer_edge = {500, 716},
        .start_of_the_last_line = {131, 666},
        .account_button = {21, 21},
        .account_card_edge = {20, 195},
        .games_list_item = {150, 195},
    },
    {
        .key = "2",
        .signed_in = "[S1] joined channel",
        .landmark = {1025, 21}, // the edge of the account's avatar
        .composer_edge = {500, 757},
        .start_of_the_last_line = {131, 676},
        .account_button = {1015, 21},
        .account_card_edge = {738, 120},
        .games_list_item = {884, 195},
    },
    {
        .key = "3",
        .signed_in = "[W3] account battletag",
        .landmark = {20, 42}, // the title bar's edge
        .composer_edge = {500, 761},
        .start_of_the_last_line = {105, 683},
        .account_button = {1006, 21},
        .account_card_edge = {734, 120},
        .games_list_item = {880, 195},
    },
}};

// One point serves all three games: it lies below StarCraft II's composer edge at 716 and above
// the others at 757 and 761.
constexpr Point composer{500, 740};
constexpr Point reconnect_button{670, 465};

Places const& places_in(ProductKind product)
{
    return places[index_of(product)];
}

// Comparing red with blue keeps out greys and white. 0xc89b3cff has red 200 and blue 60, and
// passes since 200 is above 120 twice over; the grey 0x969696ff fails, as 150 is not above 210.
bool is_bright_red_or_gold(toolkit::Color color)
{
    auto const red = color.rgba >> 24;
    auto const blue = color.rgba >> 8 & 0xff;
    return red > 120 && red > blue + 60;
}

} // namespace

GameWindow::GameWindow(RunningClient& client, ProductKind game)
    : product(game), display(client.display()), window(client.window()), client_(client)
{}

int GameWindow::sessions() const
{
    return client_.times_traced(places_in(product).signed_in);
}

void GameWindow::await_session(int number) const
{
    client_.await_trace(places_in(product).signed_in, number);
}

void GameWindow::enter()
{
    auto const& place = places_in(product);
    await_lit("the game's window", place.landmark, [&] { display.key(place.key); });
    // If the key was pressed once too often, the composer contains it.
    empty_the_composer();
    display.key("Escape");
}

// The keys go to whatever has the focus, so this empties the composer only while the composer has
// it.
void GameWindow::empty_the_composer()
{
    display.key("ctrl+a");
    display.key("BackSpace");
}

void GameWindow::open_the_account_card()
{
    focus_the_composer();
    display.click(window, places_in(product).account_button);
    // No attempt is passed, so the click above is sent once and this only watches for the card.
    await_lit("the account card", places_in(product).account_card_edge);
}

void GameWindow::leave()
{
    open_the_account_card();
    display.click(window, places_in(product).games_list_item);
    // The card's edge going dark stands for having left. That works only because
    // `open_the_account_card` has already seen it lit; otherwise this would succeed at once.
    VirtualDisplay::wait_for("the games list", [this] { return !is_lit(places_in(product).account_card_edge); });
}

void GameWindow::reconnect()
{
    // With one session in the trace so far, the clicks go on until it shows two.
    auto const before = sessions();
    VirtualDisplay::wait_for("the next sign-in", [&] {
        display.click(window, reconnect_button);
        return sessions() > before;
    });
}

void GameWindow::come_back()
{
    auto const& place = places_in(product);
    // Escape closes overlays and leads from a lost connection to the games list, but it also cancels entering a game.
    // Entering takes longer on a slow machine, so the time between two Escapes doubles.
    Duration patience = 2s;
    VirtualDisplay::wait_for("the way back", [&] {
        display.key("Escape");
        // Doubles before its first use, so the rounds last 4 s, 8 s, 16 s and so on. `patience`
        // lives outside the lambda to keep its value between rounds.
        for (auto const next = real_clock().now() + (patience *= 2); real_clock().now() < next;) {
            // Inside the game this key is typed as text, which is why the composer is emptied
            // after it, and once more when it surely has the focus.
            display.key(place.key);
            empty_the_composer();
            display.click(window, composer);
            if (is_lit(place.composer_edge))
                return true;
        }
        return false;
    });
    empty_the_composer();
}

bool GameWindow::is_lit(Point place) const
{
    auto const color = display.pixel(window, place);
    return product == ProductKind::StarCraft2 ? is_bright_blue(color) : is_bright_red_or_gold(color);
}

void GameWindow::await_lit(std::string_view what, Point place, Attempt const& attempt) const
{
    VirtualDisplay::wait_for(what, [&] {
        attempt();
        return is_lit(place);
    });
}

void GameWindow::drag(Point from, Point to)
{
    display.move(window, from);
    display.press();
    display.move(window, {(from.x + to.x) / 2, (from.y + to.y) / 2});
    display.move(window, to);
    display.release();
}

void GameWindow::focus_the_composer()
{
    await_lit("the composer's focus", places_in(product).composer_edge, [this] { display.click(window, composer); });
}

void GameWindow::say(std::string_view line)
{
    focus_the_composer();
    client_.say(line);
}

void GameWindow::await_line(std::string const& text, Attempt const& attempt)
{
    auto const start = places_in(product).start_of_the_last_line;
    VirtualDisplay::wait_for("the line " + text, [&] {
        attempt();
        // Both ends share one height, so only the last line is selected.
        drag({800, start.y}, start);
        display.key("ctrl+c");
        return display.clipboard().find(text) != std::string::npos;
    });
}

std::string GameWindow::lines_in_view()
{
    constexpr float half_a_line = 12, first_line = 100;
    auto place = places_in(product).start_of_the_last_line;
    display.move(window, {800, place.y});
    display.press();
    // Climbs in half lines from the last line while above y 100. From 676 the pointer passes 664,
    // 652 and so on, and stops at 112, as 100 itself is excluded. The copy is made once, without a
    // retry.
    for (; place.y > first_line; place.y -= half_a_line)
        display.move(window, place);
    display.release();
    display.key("ctrl+c");
    return display.clipboard();
}

} // namespace client
