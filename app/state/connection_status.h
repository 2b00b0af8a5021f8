#pragma once

#include "core/session/connection_stage.h"
#include "system/clock.h"

#include <optional>
#include <string>

namespace app {

using session::ConnectionStage;

/// The progress of a game's connection, and the state of the connection modal.
struct ConnectionStatus {
    ConnectionStage stage = ConnectionStage::Offline;
    bool starting = false;                 ///< `Connect` was sent, but no stage reported yet. Overrides `stage`.
    std::optional<std::string> error;      ///< Why the last attempt or session failed.
    std::optional<Instant> error_shown_at; ///< When the DISCONNECTED dialog first showed `error`.
    bool signed_out = false;               ///< The next attempt asks for a fresh web sign-in.
    bool signing_out = false;

    // The modal's progress bar, from 0 to 1. Moves fast to the target, then slowly towards the limit.
    float progress_shown = 0;
    float progress_target = 0;
    float creep_limit = 0;

    bool connection_modal_open = false; ///< Drawn only if `connection_modal_visible` is true as well.
    std::optional<Instant> modal_close_due;
    std::optional<Instant> modal_hide_at;

    /// An error that a new attempt has cleared. The DISCONNECTED dialog shows the text until it has closed.
    struct ClosingError {
        std::string text;
        Instant close_at;
    };
    std::optional<ClosingError> closing_error;

    bool connected() const { return stage == ConnectionStage::Done && !starting; }
    /// Whether a connection attempt or a session is running.
    bool under_way() const { return !error && (starting || stage != ConnectionStage::Offline); }

    bool modal_closing() const { return modal_hide_at.has_value(); }

    void enter_stage(ConnectionStage);
    void clear_progress();
    /// Shows or hides the modal at once.
    void set_modal_open(bool);
};

/// A connection's state in words.
struct ConnectionText {
    std::string_view headline;
    std::string sentence;
    std::optional<std::string> step; ///< "Step 2 of 4", while connecting.
};

ConnectionText connection_text(ConnectionStatus const&);

} // namespace app
