// Processor time of a frame in a busy chat, and the delay until a line is sent or shown.

#include "bench/chat/games.h"
#include "bench/measure.h"
#include "realm/testing/web_user.h"
#include "system/testing/results.h"
#include "toolkit/canvas.h"
#include "toolkit/testing/virtual_display.h"
#include "ui/testing/sample_chat.h"

#include <future>
#include <list>
#include <thread>

namespace {

using namespace toolkit;
using bench::Game;

constexpr size_t many_lines = 2000, many_members = 800, few_lines = 200, few_members = bench::speakers;
constexpr int rounds = 31;
constexpr double frame_ms = 1000.0 / 60;
constexpr Size window_size{1180, 780};
constexpr Point on_composer{400, 737}, beside_the_lines{30, 400};
/// Lets a new line's fade-in end, so that each step starts with an idle window.
constexpr Duration rest = 400ms;
constexpr Duration frame_pause = 20ms;
constexpr int paced_rounds = 201;

template <class T>
T next(Channel<T>& channel)
{
    auto message = channel.receiver.receive_within(VirtualDisplay::patience);
    if (!message)
        throw std::runtime_error("the window or the realm did not answer");
    return *message;
}

template <class T>
void tell(Channel<T>& channel, T message)
{
    std::ignore = channel.sender.send(std::move(message));
}

/// Runs `question` on the UI thread and returns its result.
bool ask(std::function<bool()> const& question)
{
    auto answers = Channel<bool>::unbounded();
    post([question, answer = answers.sender] { std::ignore = answer.send(question()); });
    return next(answers);
}

double milliseconds(Duration duration)
{
    return std::chrono::duration<double, std::milli>(duration).count();
}

/// Wraps a view. `before` is called for each key and wheel event before the view gets it, `after` once the view has
/// been painted.
Element watched(Element content, Listener before, Fn<void()> after)
{
    auto const last = canvas([after] { after(); }).absolute().size(1, 1);
    return div().capture(Event::Key, before).capture(Event::Wheel, before).child(content).child(last);
}

/// A window with a staged channel. Each measurement returns the UI thread's processor time in milliseconds, from a
/// change or an input event until the frame that shows it has been painted. GTK's own drawing of that frame isn't
/// included.
class StagedWindow {
public:
    StagedWindow(Game const& game, std::string const& title, size_t lines, size_t members) : game_(game)
    {
        game.join(chat_, members);
        while (shown().lines < lines)
            hear_a_line();
        window_ = &open_window({.title = title, .size = window_size}, [this](Window& window) {
            return watched(
                chat_.render(window), [this] { start(); }, [this] { stop(); });
        });
    }

    double unchanged_frame()
    {
        return cost_of([] {});
    }

    /// Waits only briefly, so that many frames can be measured alternately with another window's.
    double paced_frame()
    {
        return cost_of([] {}, frame_pause);
    }

    double new_line()
    {
        return cost_of([this] { hear_a_line(); });
    }

    double input(std::function<void()> const& act, Duration pause = rest)
    {
        std::this_thread::sleep_for(pause);
        act();
        return next(costs_);
    }

    bench::ShownChannel shown() { return game_.shown(chat_.view()); }
    std::string const& draft() { return chat_.view().active_surface().inputs(chat_.view()).composer->text(); }
    void close() { window_->close(); }

private:
    double cost_of(std::function<void()> const& change, Duration pause = rest)
    {
        auto const draw = [this, change] {
            start();
            change();
            window_->request_frame();
        };
        return input([&] { post(draw); }, pause);
    }

    void hear_a_line()
    {
        ++said_;
        game_.hear(chat_, said_ % bench::speakers, ui::sample_line(said_));
    }

    void start() { started_ = bench::thread_seconds(); }

    void stop()
    {
        if (auto const started = std::exchange(started_, std::nullopt))
            tell(costs_, 1000 * (bench::thread_seconds() - *started));
    }

    Game const& game_;
    app::StagedChat chat_;
    Window* window_ = nullptr;
    size_t said_ = 0;
    std::optional<double> started_;
    Channel<double> costs_ = Channel<double>::unbounded();
};

/// The client in a full channel of a realm, whose members speak only for `time_to_appear`. Measures elapsed time.
class LiveWindow {
public:
    LiveWindow(Game const& game, std::string const& title) : game_(game)
    {
        client_.view().active_product = game.product;
        client_.view().games.entered = true;
        window_ = &open_window({.title = title, .size = window_size}, [this](Window& window) {
            return watched(
                client_.render(window), [this](Event const& event) { on_input(event); }, [this] { on_painted(); });
        });
    }

    bool has_joined()
    {
        auto& view = client_.view();
        return view.active_session().status.connected() && game_.shown(view).members > many_members;
    }

    void close() { window_->close(); }

    /// The time from Enter until the realm has read and decoded the line.
    double time_to_leave(VirtualDisplay const& display)
    {
        display.type("hello");
        std::this_thread::sleep_for(rest);
        display.key("Return");
        auto const entered = next(entered_);
        return milliseconds(next(received_) - entered);
    }

    /// The time from before the realm encodes a line until the first frame with that line has been painted.
    double time_to_appear()
    {
        std::this_thread::sleep_for(rest);
        auto const said = real_clock().now();
        say_(news);
        return milliseconds(next(appeared_) - said);
    }

private:
    static constexpr auto news = "Have you heard?";

    app::Surroundings surroundings()
    {
        Environment const environment(
            {{"APPDATA", folder_ / "home"}, {"OMBRIVANTEL_SERVICE_PROFILE", realm_->profile_file()}});
        return {
            .clock = real_clock(),
            .environment = environment,
            .start_session =
                [environment](ProductKind product, app::Recorders recorders) {
                    return session::start_network_thread(product, std::move(recorders), {.environment = environment});
                },
            .open_sign_in_window =
                [this](session::WebSignInRequest request) {
                    std::ignore = std::move(request.reply)
                                      .send(realm::sign_in_on_the_web(request.start_url, "Marrow", realm_->profile()));
                    return nullptr;
                },
        };
    }

    void on_input(Event const& event)
    {
        if (event.key == "enter")
            tell(entered_, real_clock().now());
    }

    void on_painted()
    {
        auto const shown = game_.shown(client_.view());
        if (std::exchange(lines_painted_, shown.lines) != shown.lines && shown.last_said == news)
            tell(appeared_, real_clock().now());
    }

    Game const& game_;
    Window* window_ = nullptr;
    Channel<Instant> entered_ = Channel<Instant>::unbounded();
    Channel<Instant> received_ = Channel<Instant>::unbounded();
    Channel<Instant> appeared_ = Channel<Instant>::unbounded();
    size_t lines_painted_ = 0;

    TemporaryFolder folder_;
    std::unique_ptr<realm::Realm> realm_ = must(realm::Realm::start(folder_ / "realm", realm::Residents::None));
    bench::Speaker say_ = game_.populate(*realm_, many_members, [this] { tell(received_, real_clock().now()); });
    app::Client client_{surroundings()};
};

/// The windows in which one game is measured.
struct Windows {
    explicit Windows(Game const& measured) : game(measured) {}

    std::string titled(std::string_view words) const { return fmt::format("{} {}", program_code(game.product), words); }

    void close()
    {
        live.close();
        calm.close();
        busy.close();
    }

    Game const& game;
    LiveWindow live{game, titled("Live")};
    StagedWindow calm{game, titled("Calm"), few_lines, few_members};
    // Leaves room for the lines that arrive during the run, so that the transcript is never trimmed.
    StagedWindow busy{game, titled("Busy"), many_lines - rounds, many_members};
};

void measure_frames(VirtualDisplay const& display, Windows& windows, bench::Verdict& verdict)
{
    auto &busy = windows.busy, &calm = windows.calm;
    auto const window = display.window(windows.titled("Busy"));
    busy.unchanged_frame(); // Draws the first frame: without it, there is nothing to click on.
    // Measured before the click, because a blinking caret would keep the caches warm for one side only.
    auto const by_calm =
        bench::compare([&] { return busy.paced_frame(); }, [&] { return calm.paced_frame(); }, paced_rounds);
    bench::Samples unchanged, letter, line, scrolled;
    for (int round = 0; round < rounds; ++round) {
        display.click(window, on_composer);
        unchanged.values.push_back(busy.unchanged_frame());
        letter.values.push_back(busy.input([&] { display.key("e"); }));
        line.values.push_back(busy.new_line());
        display.move(window, beside_the_lines);
        scrolled.values.push_back(busy.input([&] { display.wheel(window, beside_the_lines, -1); }));

        bool const took_effect = ask([&] {
            auto& transcript = *busy.shown().scroll;
            bool const was_scrolled = !transcript.at_end();
            transcript.to_end();
            return was_scrolled && std::ssize(busy.draft()) == round + 1;
        });
        if (!took_effect)
            throw std::runtime_error("a key or the wheel did not reach the chat");
    }

    // Divides round by round, because a frame's cost depends on how long the processor has been idle.
    auto const by_unchanged = [&unchanged](bench::Samples const& steps) {
        bench::Samples ratios;
        std::ranges::transform(steps.values, unchanged.values, std::back_inserter(ratios.values), std::divides());
        return ratios.median();
    };
    by_calm.baseline.print(windows.titled("paced frame, 200 lines and 80 members"), "ms");
    by_calm.ours.print(windows.titled("paced frame, 2,000 lines and 800 members"), "ms");
    unchanged.print(windows.titled("unchanged frame after a rest"), "ms");
    letter.print(windows.titled("typed letter"), "ms");
    line.print(windows.titled("new line"), "ms");
    scrolled.print(windows.titled("scrolled step"), "ms");
    verdict.at_most(windows.titled("busy frame / calm frame"), by_calm.ratio.median(), 1.2)
        .at_most(windows.titled("typed letter / unchanged frame"), by_unchanged(letter), 2)
        .at_most(windows.titled("new line / unchanged frame"), by_unchanged(line), 3)
        .at_most(windows.titled("scrolled step / unchanged frame"), by_unchanged(scrolled), 3);
}

void measure_delays(VirtualDisplay const& display, Windows& windows, bench::Verdict& verdict)
{
    auto& live = windows.live;
    VirtualDisplay::wait_for("the join", [&] { return ask([&] { return live.has_joined(); }); });
    display.click(display.window(windows.titled("Live")), on_composer);
    bench::Samples leaving, appearing;
    for (int round = 0; round < rounds; ++round) {
        leaving.values.push_back(live.time_to_leave(display));
        appearing.values.push_back(live.time_to_appear());
    }

    leaving.print(windows.titled("from Enter to the realm"), "ms");
    appearing.print(windows.titled("from the realm to the painted line"), "ms");
    verdict.at_most(windows.titled("ms until a line is sent"), leaving.median(), 5)
        .at_most(windows.titled("ms until a line is shown"), appearing.median(), 5 + frame_ms);
}

} // namespace

int main()
try {
    VirtualDisplay const display;
    for (auto const& [name, value] : display.environment())
        setenv(name.c_str(), value.c_str(), true);

    bench::Verdict verdict;
    std::list<Windows> turns;
    // Closes a game's windows only once the next game's are open, because the main loop ends with the last window.
    auto const begin_next_turn = [&] {
        auto* const last = turns.empty() ? nullptr : &turns.back();
        if (turns.size() == std::size(bench::games))
            return false;
        turns.emplace_back(bench::games[turns.size()]);
        if (last)
            last->close();
        return true;
    };
    std::future<void> user;
    must(run({"com.ombrivantel.bench", "Bench"}, [&] {
        begin_next_turn();
        user = std::async(std::launch::async, [&] {
            // Ends the main loop even if a measurement throws, so that the virtual display is shut down.
            std::shared_ptr<void> const leave(nullptr, [](void*) { post(quit); });
            do {
                measure_frames(display, turns.back(), verdict);
                measure_delays(display, turns.back(), verdict);
            } while (ask(begin_next_turn));
        });
    }));
    user.get();
    return verdict.conclude();
} catch (std::exception const& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 2;
}
