#pragma once

#include "client/testing/running_client.h"
#include "product/product.h"

namespace client {

/// User actions that work alike in the window of each game, at its initial size. A wait that times out throws.
class GameWindow {
public:
    using Point = toolkit::Point;
    using Attempt = std::function<void()>;

    GameWindow(RunningClient&, ProductKind);

    /// How many of this game's sessions have begun since the client started.
    int sessions() const;
    void await_session(int number = 1) const;

    /// Enters the game from the games list.
    void enter();
    void open_the_account_card();
    /// Returns to the games list.
    void leave();
    /// Reconnects from the dialog about a lost connection.
    void reconnect();
    /// Returns to the game from an overlay, the games list or a lost connection, and waits until the composer has the
    /// focus.
    void come_back();

    /// Whether a pixel has the game's highlight colour, which marks selected and focused elements.
    bool is_lit(Point) const;
    void await_lit(
        std::string_view what, Point, Attempt const& = [] {}) const;

    void drag(Point from, Point to);
    void focus_the_composer();
    void say(std::string_view line);
    /// Selects and copies the last line until it contains the text.
    void await_line(
        std::string const& text, Attempt const& = [] {});
    /// Selects and copies all visible lines.
    std::string lines_in_view();

    ProductKind const product;
    toolkit::VirtualDisplay& display;
    RunningClient::WindowId const window;

private:
    void empty_the_composer();

    RunningClient& client_;
};

} // namespace client
