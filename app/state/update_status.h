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

/// What the software-update dialog says.
struct UpdateStatus {
    UpdateDialogState state = UpdateDialogState::Idle;
    std::string title;
    std::string detail;
    ui::ReleaseNotes notes; ///< Or, where there is no offer, what is to be said instead.
    float progress = 0;     ///< From 0 to 1.

    static UpdateStatus initial();
    void set_checking();
    void set_downloading();
};

void update_check_failed(UpdateStatus&, std::string_view reason);

/// What an event of the update engine means for the dialog.
enum class UpdateNews : std::uint8_t {
    Pending,   ///< To be shown, though a check still waits for its answer.
    Answer,    ///< To be shown.
    Dismissal, ///< The engine has dropped what it was doing.
    Quit,      ///< The update is installed as soon as the client has ended.
};

/// Applies an event, which is a JSON object with a "kind". One that makes no sense shows as a failure.
UpdateNews read_update_event(UpdateStatus&, std::string_view event_text);

} // namespace app
