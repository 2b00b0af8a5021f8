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

/// Keeps a sign-in window open. Dropping it closes the window and cancels a request that is still unanswered.
using SignInWindow = std::shared_ptr<void>;

using Recorders = std::unique_ptr<session::LiveFeedRecorderFactory>;

/// All that the client view needs from outside.
struct Surroundings {
    Clock const& clock; ///< The one that the toolkit's frames and tasks go by.
    Environment environment;
    std::optional<Path> data_folder; ///< Where the preferences are kept.

    /// Starts a game's network thread. Called once for each game, and never in a preview.
    std::function<session::WorkerHandle(ProductKind, Recorders)> start_session;
    std::function<SignInWindow(session::WebSignInRequest)> open_sign_in_window;

    std::shared_ptr<http::Client const>
        web;                                ///< Fetches the pictures that whispers link to. Without it they stay links.
    std::vector<std::string> picture_hosts; ///< Every link to one of these counts as a link to a picture.

    std::optional<UplinkSetting> uplink; ///< Without it the Live switch publishes nothing.

    /// Empty where the client can't update itself. Called once, and never in a preview.
    std::function<UpdateEngine()> start_update_engine;
};

} // namespace app
