/*
 * Runs the whole client on a simulated desktop: `start` builds it around the clock, the
 * environment and the callbacks of this object, and `window` opens on demand and draws it. Tests
 * then drive it through clicks, keys and simulated time, and read its state through `view`. `stop`
 * takes it down in the reverse order, with the workers' threads joined last. The callbacks hold
 * `this`, so the object has to stay in place while the client runs.
 */
#include "app/testing/test_client.h"

#include "app/products/sc2/model/transcript_model.h"
#include "ui/foundation/text_input_actions.h"

namespace app {
namespace {

Environment::Variables with(Environment::Variables variables, std::string const& name, std::string const& value)
{
    variables.emplace(name, value);
    return variables;
}

} // namespace

TestClient::TestClient(Environment::Variables variables)
    : environment_(with(std::move(variables), "APPDATA", home_.path()))
{
    ui::text_input::default_key_bindings();
}

TestClient::~TestClient() = default;

void TestClient::start()
{
    // A pointer to a virtual method dispatches at the call, so `start_session` reaches the
    // override of a derived class.
    client_.emplace(Surroundings{
        .clock = clock_,
        .environment = environment_,
        .data_folder = folders::user_data(environment_),
        .start_session = std::bind_front(&TestClient::start_session, this),
        .open_sign_in_window =
            [this](session::WebSignInRequest request) { return open_sign_in_window(std::move(request)); },
        .web = web,
        .uplink = uplink,
        .start_update_engine = start_update_engine,
    });
}

void TestClient::stop()
{
    // The threads are moved out first, since the sessions that hold them are reached through the
    // client. The window goes before the client that its callback draws.
    std::vector<session::LooseThread> threads;
    for (auto& session : view().sessions)
        if (session.worker)
            threads.push_back(std::move(session.worker->thread));
    window_.reset();
    client_.reset();
    for (auto& thread : threads)
        thread.join();
}

void TestClient::restart()
{
    // The desktop, the clock and the environment live on; the window opens again at the next call
    // of `window`.
    stop();
    start();
}

toolkit::TestWindow& TestClient::window()
{
    if (!window_)
        window_.emplace([this](toolkit::Window& window) { return client_->render(window); });
    return *window_;
}

void TestClient::enter(ProductKind product)
{
    view().active_product = product;
    view().games.entered = true;
    view().games.mode = GamesScreenMode::Idle{};
    window().frame();
    window().advance(400ms);
}

void TestClient::say(std::string_view line)
{
    window().click("composer");
    window().type(line);
    window().key("enter");
}

session::WorkerHandle TestClient::start_session(ProductKind, Recorders)
{
    panic("this client has nothing to connect to");
}

SignInWindow TestClient::open_sign_in_window(session::WebSignInRequest)
{
    panic("this client has nowhere to sign in");
}

PreviewClient::PreviewClient(std::string const& preview_switch, Environment::Variables more)
    : TestClient(with(std::move(more), preview_switch, ""))
{
    start();
}

std::vector<std::string> tab_titles(Sc2UiState const& ui)
{
    std::vector<std::string> titles;
    for (auto const& channel : ui.tabs.open)
        titles.push_back(channel.title);
    return titles;
}

std::vector<std::string> transcript_lines(OpenChannel const& channel)
{
    std::vector<std::string> lines;
    for (auto& row : visible_entries(channel, {}, true))
        lines.push_back(std::move(row.text));
    return lines;
}

} // namespace app
