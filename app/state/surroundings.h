#pragma once

#include "app/state/update_engine.h"
#include "app/uplink/uplink_setting.h"
#include "core/session/network_thread.h"
#include "system/clock.h"
#include "system/environment.h"
#include "system/path.h"

#include <functional>
#include <memory>

namespace http {
class Client;
}

namespace app {

/// Keeps a sign-in window open. Releasing it closes the window, and cancels the request if there is no reply yet.
using SignInWindow = std::shared_ptr<void>;

using Recorders = std::unique_ptr<session::LiveFeedRecorderFactory>;

/// The services and settings that `OmbrivantelView` gets from its owner.
struct Surroundings {
    Clock const& clock; ///< The clock that the toolkit uses for frames and tasks.
    Environment environment;
    std::optional<Path> data_folder; ///< The folder of the preferences.

    /// Starts a game's network thread. Called once for each game, and never in a preview.
    std::function<session::WorkerHandle(ProductKind, Recorders)> start_session;
    std::function<SignInWindow(session::WebSignInRequest)> open_sign_in_window;

    std::shared_ptr<http::Client const> web; ///< Fetches pictures. If null, none are fetched.
    std::vector<std::string> picture_hosts;  ///< Every link to one of these hosts is treated as a picture.

    std::optional<UplinkSetting> uplink; ///< If empty, the Live switch publishes nothing.

    /// Starts the update engine. Empty if the client can't update itself. Called once, and never in a preview.
    std::function<UpdateEngine()> start_update_engine;
};

} // namespace app
