#pragma once

#include "ui/products/release_notes/notes.h"

#include <cstdint>

namespace app {

enum class UpdateDialogState : std::uint8_t {
    Idle,
    Checking,
    Available,
    Downloading,
    Extracting,
    Ready,
    Installing,
    UpToDate,
    Failed,
};

/// The content of the software-update dialog.
struct UpdateStatus {
    UpdateDialogState state = UpdateDialogState::Idle;
    std::string title;
    std::string detail;
    ui::ReleaseNotes notes; ///< The release notes or, without an update, a message.
    float progress = 0;     ///< From 0 to 1.

    static UpdateStatus initial();
    void set_checking();
    void set_downloading();
};

void update_check_failed(UpdateStatus&, std::string_view reason);

/// What an event of the update engine means for the dialog.
enum class UpdateNews : std::uint8_t {
    Pending,   ///< Shown in the dialog. A running check continues.
    Answer,    ///< Shown in the dialog. Ends a running check.
    Dismissal, ///< The engine has cancelled its current operation.
    Quit,      ///< The client has to end, so that the update can be installed.
};

/// Applies an event, which is a JSON object with a "kind". An invalid event is shown as a failure.
UpdateNews read_update_event(UpdateStatus&, std::string_view event_text);

} // namespace app
