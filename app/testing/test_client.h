#pragma once

#include "app/products/sc2/model/sc2_ui_state.h"
#include "app/root/client.h"
#include "app/testing/desktop_clock.h"
#include "system/testing/temporary_folder.h"
#include "toolkit/testing/test_window.h"

namespace app {

/// The whole client without a display, on a clock that moves only when told to, and with a home folder of its own.
/// What stands behind it is up to the three kinds: `PreviewClient`, `ScriptedClient` and `RealmClient`.
class TestClient {
public:
    virtual ~TestClient();

    OmbrivantelView& view() { return client_->view(); }
    Sc2UiState& sc2_ui() { return *view().sc2_ui; }
    /// The selected StarCraft II conversation. There has to be one.
    OpenChannel& selected_tab() { return sc2_ui().tabs.open.at(sc2_ui().tabs.selected); }

    /// Opened at the first call, 1180 by 780. Until then nothing is drawn.
    toolkit::TestWindow& window();
    toolkit::TestDesktop& desktop() { return desktop_; }
    void advance(Duration by) { desktop_.advance(by); }

    /// Goes straight into a game, past the games list, and lets its entrance play.
    void enter(ProductKind = ProductKind::StarCraft2);
    /// Clicks into the composer, types and presses Enter.
    void say(std::string_view line);

    /// Ends the client and starts a new one on the same home folder.
    void restart();

    /// Gives the client an update engine from its next start on.
    std::function<UpdateEngine()> start_update_engine;
    /// Lets it fetch linked pictures from its next start on.
    std::shared_ptr<http::Client const> web;
    /// Gives it a Live link from its next start on.
    std::optional<UplinkSetting> uplink;

protected:
    /// The folder for the user's data is added to the variables.
    explicit TestClient(Environment::Variables);
    /// The kinds call these two from their constructors and destructors. `stop` waits for the workers' threads.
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

/// With sample data: `PreviewClient client("OMBRIVANTEL_PREVIEW_JOIN");`
class PreviewClient final : public TestClient {
public:
    explicit PreviewClient(std::string const& preview_switch, Environment::Variables more = {});
};

/// The titles of the StarCraft II conversations, in order.
std::vector<std::string> tab_titles(Sc2UiState const&);
/// A transcript as it would be copied, a text for each entry.
std::vector<std::string> transcript_lines(OpenChannel const&);

} // namespace app
