#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/root/client.h"
#include "app/testing/desktop_clock.h"
#include "system/testing/temporary_folder.h"
#include "toolkit/testing/test_window.h"

namespace app {

/// The whole client without a display, with a simulated clock and a temporary home folder. The derived classes
/// `PreviewClient`, `ScriptedClient` and `RealmClient` differ in the workers.
class TestClient {
public:
    virtual ~TestClient();

    OmbrivantelView& view() { return client_->view(); }
    Sc2UiState& sc2_ui() { return *view().sc2_ui; }
    /// The selected StarCraft II conversation. There has to be one.
    OpenChannel& selected_tab() { return sc2_ui().tabs.open.at(sc2_ui().tabs.selected); }

    /// The first call opens the window, at 1180 by 780. Nothing is drawn before.
    toolkit::TestWindow& window();
    toolkit::TestDesktop& desktop() { return desktop_; }
    void advance(Duration by) { desktop_.advance(by); }

    /// Enters a game directly, without the games list, and waits until the game has faded in.
    void enter(ProductKind = ProductKind::StarCraft2);
    /// Clicks into the composer, types and presses Enter.
    void say(std::string_view line);

    /// Ends the client and starts a new one on the same home folder.
    void restart();

    // Passed to the client at its next start.
    std::function<UpdateEngine()> start_update_engine;
    std::shared_ptr<http::Client const> web; ///< Fetches linked pictures.
    std::optional<UplinkSetting> uplink;

protected:
    /// Adds the path of the temporary home folder to the environment variables.
    explicit TestClient(Environment::Variables);
    // Derived classes call `start` in their constructors and `stop`, which waits for the workers' threads, in their
    // destructors.
    void start();
    void stop();

    Environment const& environment() const { return environment_; }

    virtual session::WorkerHandle start_session(ProductKind, Recorders);
    virtual SignInWindow open_sign_in_window(session::WebSignInRequest);

private:
    toolkit::TestDesktop desktop_;
    DesktopClock clock_;
    TemporaryFolder home_;
    Environment environment_;
    std::optional<Client> client_;
    std::optional<toolkit::TestWindow> window_;
};

/// The client with sample data: `PreviewClient client("OMBRIVANTEL_PREVIEW_JOIN");`
class PreviewClient final : public TestClient {
public:
    explicit PreviewClient(std::string const& preview_switch, Environment::Variables more = {});
};

/// The titles of the StarCraft II conversations, in order.
std::vector<std::string> tab_titles(Sc2UiState const&);
/// The lines of a transcript, as copied to the clipboard.
std::vector<std::string> transcript_lines(OpenChannel const&);

} // namespace app
