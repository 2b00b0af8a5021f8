#pragma once

#include "core/session/connection_stage.h"
#include "system/clock.h"

#include <optional>
#include <string>

namespace app {

using session::ConnectionStage;

/// How far a game's connection has come, and the state of the modal that shows it.
struct ConnectionStatus {
    ConnectionStage stage = ConnectionStage::Offline;
    bool starting = false;                 ///< `Connect` was sent and no stage has come back yet. Outranks `stage`.
    std::optional<std::string> error;      ///< Why the last attempt or session failed.
    std::optional<Instant> error_shown_at; ///< By the DISCONNECTED dialog.
    bool signed_out = false;               ///< The next attempt asks for a fresh web sign-in.
    bool signing_out = false;

    // The modal's bar, from 0 to 1: it hurries to the target and then creeps towards the limit.
    float progress_shown = 0;
    float progress_target = 0;
    float creep_limit = 0;

    bool connection_modal_open = false; ///< It is drawn only where `connection_modal_visible` says so.
    std::optional<Instant> modal_close_due;
    std::optional<Instant> modal_hide_at;

    /// The error that a new attempt has cleared, while the DISCONNECTED dialog that told it closes.
    struct ClosingError {
        std::string text;
        Instant close_at;
    };
    std::optional<ClosingError> closing_error;

    bool connected() const { return stage == ConnectionStage::Done && !starting; }
    /// An attempt or a session is running.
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
