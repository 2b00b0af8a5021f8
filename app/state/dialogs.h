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
    std::optional<Instant> close_at;                ///< When its closing ends.
    ShellOverlay pressed_away = ShellOverlay::None; ///< Closed by the press whose click is still to come.

    bool present() const { return kind != ShellOverlay::None; }
    bool closing() const { return close_at.has_value(); }
    bool is_open() const { return present() && !closing(); }
    bool is_open(ShellOverlay overlay) const { return kind == overlay && !closing(); }
};

/// A message that the user has to acknowledge.
struct WarningNotice {
    /// A tab that has to go, and goes with the notice.
    struct Tab {
        ProductKind product;
        std::uint64_t id;
        std::function<void()> remove;
    };

    std::string title;
    std::string message;
    std::optional<Tab> tab;          ///< With one, the notice shows in that game only.
    std::optional<Instant> close_at; ///< When its closing ends.

    bool closing() const { return close_at.has_value(); }
};

/// The software-update dialog.
struct UpdateDialog {
    UpdateStatus status = UpdateStatus::initial();
    bool visible = false;
    std::optional<Instant> close_at; ///< When its closing ends.
    /// When a check that the user has asked for counts as failed.
    std::optional<Instant> manual_check_deadline;
    /// When the check at the start is no longer waited for. Absent once it has ended.
    std::optional<Instant> startup_check_deadline;
    /// The user has asked for a check or is being offered an update, and hasn't closed the dialog since.
    bool followed = false;
    /// The engine holds an update that is ready, even after it has failed to hand that over.
    bool staged = false;
    /// The first connection waits for the check at the start and, if that has an offer, until the dialog has closed.
    bool deferred_connection = false;

    bool closing() const { return close_at.has_value(); }
};

/// What the page that shows the shared modal to designers is set to.
struct ModalPreview {
    ProductKind variant = ProductKind::StarCraft2;
    bool closing = false;
    bool alarm = false;
    bool reduced_motion = false;
    std::uint64_t generation = 0; ///< Raised by every edit, which plays the transition again.
};

} // namespace app
