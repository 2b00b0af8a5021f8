#pragma once

#include "client/testing/game_window.h"
#include "realm/testing/quiet_realm.h"

namespace client {

/// The real client, signed in as "Mira" on a quiet realm whose accounts own all three games.
struct OwnerOfAllGames : realm::QuietRealm {
    OwnerOfAllGames() : QuietRealm({all_products.begin(), all_products.end()}) { client.sign_in("Mira"); }

    RunningClient client{{{"OMBRIVANTEL_SERVICE_PROFILE", realm->profile_file()}}};
};

/// The window of Remastered or Warcraft III, which "Mira" has entered.
class ClassicGameWindow : public OwnerOfAllGames, public GameWindow {
public:
    explicit ClassicGameWindow(ProductKind);

    /// Opens the friends panel, whispers to the first friend until the realm has heard it, and closes the panel.
    void whisper_to_a_friend(Point friends_button, Point panel_frame, Point first_friend, Point whisper_box_edge);
    /// Switches to StarCraft II, calls `meanwhile`, and switches back to this game.
    void visit_starcraft2(std::function<void()> const& meanwhile);
    /// Types the line, loses the connection, reconnects, and sends the draft that the composer has kept.
    void say_across_a_lost_connection(std::string const& line);
};

} // namespace client
