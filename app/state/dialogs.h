#pragma once

#include "app/state/update_status.h"
#include "product/product.h"
#include "system/clock.h"

#include <functional>
#include <optional>
#include <string>

namespace app {

enum class ShellOverlay : std::uint8_t { AccountMenu, ClanHall, Social, Settings, None = 255 };

/// The one overlay that is open, or still closing, above a game's shell.
struct ShellOverlayState {
    ShellOverlay kind = ShellOverlay::None;
    std::optional<Instant> close_at; ///< When the closing animation ends.
    /// The overlay that the current mouse press has closed. The click that follows must not open it again.
    ShellOverlay pressed_away = ShellOverlay::None;

    bool present() const { return kind != ShellOverlay::None; }
    bool closing() const { return close_at.has_value(); }
    bool is_open() const { return present() && !closing(); }
    bool is_open(ShellOverlay overlay) const { return kind == overlay && !closing(); }
};

/// A message that the user has to acknowledge.
struct WarningNotice {
    /// A tab that is removed when the notice closes.
    struct Tab {
        ProductKind product;
        std::uint64_t id;
        std::function<void()> remove;
    };

    std::string title;
    std::string message;
    std::optional<Tab> tab;          ///< If set, only the tab's game shows the notice.
    std::optional<Instant> close_at; ///< When the closing animation ends.

    bool closing() const { return close_at.has_value(); }
};

/// The software-update dialog.
struct UpdateDialog {
    UpdateStatus status = UpdateStatus::initial();
    bool visible = false;
    std::optional<Instant> close_at; ///< When the closing animation ends.
    /// When a check that the user requested times out.
    std::optional<Instant> manual_check_deadline;
    /// When the startup check times out. Empty once that check has ended.
    std::optional<Instant> startup_check_deadline;
    /// The user has requested a check or was offered an update, and hasn't closed the dialog since. Only then does
    /// progress reopen the dialog.
    bool followed = false;
    /// The engine has an update that is ready to install. Stays true if the installation fails.
    bool staged = false;
    /// The first connection is waiting for the startup check and, if there is an update, for the dialog to close.
    bool deferred_connection = false;

    bool closing() const { return close_at.has_value(); }
};

/// The settings of the design preview of the shared modal.
struct ModalPreview {
    ProductKind variant = ProductKind::StarCraft2;
    bool closing = false;
    bool alarm = false;
    bool reduced_motion = false;
    std::uint64_t generation = 0; ///< Increased by every edit, to replay the transition.
};

} // namespace app
