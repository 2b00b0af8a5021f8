#pragma once

#include "client/testing/running_client.h"
#include "product/product.h"

namespace client {

/// What a user does alike in the window of each game, at its first size. What is waited for in vain throws.
class GameWindow {
public:
    using Point = toolkit::Point;
    using Attempt = std::function<void()>;

    GameWindow(RunningClient&, ProductKind);

    /// How many of this game's sessions have begun since the client started.
    int sessions() const;
    void await_session(int number = 1) const;

    /// From the games list.
    void enter();
    void open_the_account_card();
    /// Back to the games list.
    void leave();
    /// From the dialog that tells of a lost connection.
    void reconnect();
    /// From wherever the user has got to without entering another game, until the composer has the keys.
    void come_back();

    /// Whether a place has the game's bright colour, like the edges of what is selected or focused.
    bool is_lit(Point) const;
    void await_lit(
        std::string_view what, Point, Attempt const& = [] {}) const;

    void drag(Point from, Point to);
    void focus_the_composer();
    void say(std::string_view line);
    /// Selects and copies the last line until it holds the text.
    void await_line(
        std::string const& text, Attempt const& = [] {});
    /// Selects and copies them all.
    std::string lines_in_view();

    ProductKind const product;
    toolkit::VirtualDisplay& display;
    RunningClient::WindowId const window;

private:
    RunningClient& client_;
};

} // namespace client
