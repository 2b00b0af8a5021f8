// The running client with all three games connected: memory, cost of a typed letter, and wake-ups when idle.

#include "bench/bare_window.h"
#include "bench/measure.h"
#include "bench/watched_process.h"
#include "client/testing/game_window.h"
#include "realm/testing/quiet_realm.h"
#include "system/folders.h"
#include "ui/testing/sample_chat.h"

#include <fmt/core.h>

#include <thread>

namespace {

using toolkit::VirtualDisplay;

constexpr std::size_t members = 80, lines = 200;
constexpr int typing_rounds = 11;
constexpr std::string_view typed_line = "anyone up for a game tonight";
/// In milliseconds, for `xdotool`. Long enough for each letter to get a frame of its own.
constexpr auto typing_delay = "100";
/// Lets animations end.
constexpr auto time_to_settle = 2s;
/// Lets the client drop unused pictures and end their decoding threads.
constexpr auto time_to_tidy_up = 20s;
constexpr auto quiet_time = 60s;
constexpr char const* bare_entry = "Bare entry";
/// The expected wake-ups in a minute: four heartbeats per game, two pings and a lobby probe. Pings and probes
/// cause two wake-ups each.
constexpr int chore_wake_ups = 3 * 4 + 3 * 2;

/// A text entry whose caret doesn't blink, like the composer's during typing. GTK would draw frames for the blinking.
GtkWidget* still_entry()
{
    g_object_set(gtk_settings_get_default(), "gtk-cursor-blink", false, nullptr);
    auto* const entry = gtk_entry_new();
    gtk_widget_set_valign(entry, GTK_ALIGN_END);
    return entry;
}

/// A realm with a full channel in each game. Its members talk only when `talk` is called.
class CrowdedRealm : public realm::QuietRealm {
public:
    CrowdedRealm() : QuietRealm({all_products.begin(), all_products.end()})
    {
        auto const sc2 = stage();
        sc2_crowd_ = sc2->populate(sc2->channel({}), members);
        auto const scr = realm->scr_world().stage();
        for (std::uint32_t number = 0; number < members; ++number) {
            scr_crowd_.push_back(&scr->add({"Guest" + std::to_string(number), 900'000 + number}));
            scr->enter(*scr_crowd_.back(), scr->public_channel());
        }
        auto const wc3 = realm->wc3_world().stage();
        wc3_crowd_ = wc3->populate(wc3->channels().front(), members);
    }

    bool has_visitor_in_each_game()
    {
        auto const here = [](auto const* player) { return player->link != nullptr; };
        return is_in("Mira", {}) && std::ranges::any_of(realm->scr_world().stage()->public_channel().members, here) &&
               std::ranges::any_of(realm->wc3_world().stage()->channels().front().members, here);
    }

    void talk()
    {
        auto const sc2 = stage();
        auto const scr = realm->scr_world().stage();
        auto const wc3 = realm->wc3_world().stage();
        for (std::size_t number = 0; number < lines; ++number) {
            std::string const line = ui::sample_line(number);
            sc2->say(*sc2_crowd_[number % members], sc2->channel({}), line);
            scr->say(*scr_crowd_[number % members], line);
            wc3->say(*wc3_crowd_[number % members], wc3->channels().front(), line);
        }
    }

private:
    std::vector<realm::Person*> sc2_crowd_;
    std::vector<realm::ScrPlayer*> scr_crowd_;
    std::vector<realm::Wc3Player*> wc3_crowd_;
};

class Day {
public:
    Day()
    {
        client_.sign_in("Mira");
        VirtualDisplay::wait_for("all three games", [this] { return realm_.has_visitor_in_each_game(); });
        std::this_thread::sleep_for(time_to_settle);
        realm_.talk();
    }

    void enter(ProductKind game)
    {
        if (shown_)
            shown_->leave();
        shown_.emplace(client_, game).enter();
        shown_->focus_the_composer();
        std::this_thread::sleep_for(time_to_settle);
    }

    /// Empties the composer first, so that the client is measured with an empty one behind the DISCONNECTED dialog.
    void lose_the_connections()
    {
        display_.key("ctrl+a");
        display_.key("BackSpace");
        realm_.realm->cut_connections();
        for (auto const game : all_products)
            client_.await_trace(fmt::format("[{}] connection ended", program_code(game)));
    }

    /// Compares typing in the game's composer with typing in a bare GTK entry. The entry draws with Cairo, as the
    /// client does without a graphics device.
    bench::Comparison type()
    {
        auto const entry = display_.start({folders::executable(), {"entry"}, {{"GSK_RENDERER", "cairo"}}});
        bench::WatchedProcess const watched_entry(entry);
        return bench::compare([&] { return cost_of_a_letter("Ombrivantel", watched_); },
                              [&] { return cost_of_a_letter(bare_entry, watched_entry); }, typing_rounds);
    }

    void stay_in_the_background(bench::Verdict& verdict, std::string const& when)
    {
        auto const other = display_.start({.program = "xmessage",
                                           .arguments = {"-title", "Playing", "Another program has the keyboard."},
                                           .errors = Command::Output::Discarded});
        display_.window("Playing");
        std::this_thread::sleep_for(time_to_tidy_up);

        auto const window_before = watched_.window_wake_ups(), all_before = watched_.wake_ups();
        auto const threads_before = watched_.threads();
        auto const processor_ms_before = watched_.processor_ms();
        std::this_thread::sleep_for(quiet_time);
        fmt::print("a minute {}: {:.2f} ms\n", when, watched_.processor_ms() - processor_ms_before);
        verdict.at_most("wake-ups of the window in a minute " + when, watched_.window_wake_ups() - window_before, 0)
            .at_most("wake-ups of all threads", watched_.wake_ups() - all_before, chore_wake_ups)
            .at_most("threads begun or ended", std::abs(watched_.threads() - threads_before), 0);
    }

    bool is_connected() { return realm_.has_visitor_in_each_game(); }
    bench::WatchedProcess const& watched() const { return watched_; }

private:
    /// The processor time of the whole process for a key's press and release, in milliseconds.
    double cost_of_a_letter(std::string_view title, bench::WatchedProcess const& process)
    {
        display_.window(title);
        std::this_thread::sleep_for(time_to_settle);
        display_.key("ctrl+a");
        display_.key("BackSpace");
        auto const before = process.processor_ms();
        must(display_.run("xdotool", {"type", "--delay", typing_delay, std::string(typed_line)}));
        auto const spent = process.processor_ms() - before;

        display_.set_clipboard("nothing yet");
        VirtualDisplay::wait_for("the typed line", [this] {
            display_.key("ctrl+a");
            display_.key("ctrl+c");
            return display_.clipboard() == typed_line;
        });
        return spent / typed_line.size();
    }

    CrowdedRealm realm_;
    client::RunningClient client_{{{"OMBRIVANTEL_SERVICE_PROFILE", realm_.realm->profile_file()}, {"GDK_DEBUG", ""}}};
    VirtualDisplay& display_ = client_.display();
    bench::WatchedProcess watched_{client_.process()};
    std::optional<client::GameWindow> shown_;
};

} // namespace

int main(int argument_count, char**)
try {
    if (argument_count > 1)
        bench::show_bare_window(bare_entry, still_entry);

    Day day;
    double slowest_letter = 0, most_megabytes = 0;
    for (auto const game : all_products) {
        day.enter(game);
        auto const letter = day.type();
        letter.ours.print(fmt::format("{}, typed letter", display_name(game)), "ms");
        letter.baseline.print("  in a bare entry", "ms");
        letter.ratio.print("  ratio");
        fmt::print("{}, memory: {:.1f} MB ({:.1f} resident)\n", display_name(game), day.watched().megabytes(),
                   day.watched().resident_megabytes());
        slowest_letter = std::max(slowest_letter, letter.ratio.median());
        most_megabytes = std::max(most_megabytes, day.watched().megabytes());
    }

    bench::Verdict verdict;
    verdict.at_most("MB", most_megabytes, 100).at_most("typed letter / bare entry", slowest_letter, 2);
    day.stay_in_the_background(verdict, "in the background");
    if (!day.is_connected())
        throw std::runtime_error("a game has lost its connection");
    day.enter(ProductKind::StarCraft2);
    day.lose_the_connections();
    day.stay_in_the_background(verdict, "behind the DISCONNECTED dialog");
    return verdict.conclude();
} catch (std::exception const& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 2;
}
