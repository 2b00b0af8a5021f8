#pragma once

#include "client/testing/running_client.h"
#include "realm/testing/quiet_realm.h"

#include <atomic>

namespace client {

/// What differs between the windows of the two classic games, at their first size.
struct ClassicPlaces {
    std::string_view key;         ///< Enters the game from the games list.
    std::string_view signed_in;   ///< Traced once in each of its sessions.
    toolkit::Point landmark;      ///< Lit while the window is shown with nothing above it.
    toolkit::Point composer_edge; ///< Lit while the composer has the keys.
    toolkit::Point start_of_the_last_line;
    toolkit::Point reconnect_button;
};

/// The real client as "Mira" inside one of the classic games, on a quiet realm whose accounts own all three.
class ClassicEvening : public realm::QuietRealm {
public:
    using Point = toolkit::Point;

    explicit ClassicEvening(ClassicPlaces);
    ~ClassicEvening() { realm.reset(); }

    /// Whether a place is bright red or gold, like the edges of what is selected or focused.
    bool is_lit(Point);
    void await_lit(
        std::string_view what, Point, std::function<void()> const& attempt = [] {});

    void focus_the_composer();
    void say(std::string const& line);
    /// Selects and copies the last line until it holds the text.
    void await_line(
        std::string const& text, std::function<void()> const& attempt = [] {});

    /// Opens the friends panel, whispers to the first friend until the realm has heard it, and closes the panel.
    void whisper_to_a_friend(Point friends_button, Point panel_frame, Point first_friend, Point whisper_box_edge);
    /// From the games list to StarCraft II, and after `meanwhile` back into this game.
    void visit_starcraft2(std::function<void()> const& meanwhile);
    void lose_and_regain_the_connection();
    /// Types the line before the connection is lost, and sends what the composer holds once it is back.
    void say_across_a_lost_connection(std::string const& line);

    RunningClient client{{{"OMBRIVANTEL_SERVICE_PROFILE", realm->profile_file()}}};
    toolkit::VirtualDisplay& display = client.display();
    RunningClient::WindowId window;

private:
    /// From the games list.
    void enter();

    ClassicPlaces places_;
    std::atomic<bool> whispered_ = false;
};

} // namespace client
