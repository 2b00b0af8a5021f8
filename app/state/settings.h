#pragma once

#include "app/preferences/preferences.h"
#include "system/clock.h"
#include "toolkit/scroll.h"

namespace app {

/// The animation of a switch's knob, from 0 for off to 1 for on.
struct SwitchMotion {
    std::optional<Instant> started_at; ///< Empty while the knob is at rest.
    Duration duration{};
    float from = 0, to = 0;

    float position(bool on, Instant now) const;
    /// Starts an animation from the knob's current position. `on` is the switch's old value.
    void flip(bool on, Instant now);
};

/// The user's settings, and the state of the settings modal.
struct Settings : StoredSettings {
    static constexpr Duration page_change_time = 240ms;

    SwitchMotion timestamps_motion, join_leave_motion, live_motion;
    /// The Live link was switched off, but saving the setting failed. The client tries again when it ends.
    bool live_off_unstored = false;

    std::size_t settings_page = 0; ///< A game's `index_of`. The page of the switches comes after the last game.
    toolkit::Scroll settings_scroll = toolkit::new_scroll();
    std::optional<Instant> settings_page_changed_at;
    std::optional<std::size_t> hovered_setting;

    std::string_view chat_background_path(ProductKind) const;
    bool is_on(Setting) const;
    float knob_position(Setting, Instant now) const;

    /// Shows a page at once, scrolled to its top.
    void show_page(std::size_t page);
    /// Shows a page with a transition. Does nothing if the page is already shown.
    void turn_to_page(std::size_t page, Instant now);

    /// Flips a switch and saves its value. The switch stays flipped if saving fails.
    Result<> toggle(Setting, Preferences const&, Instant now);
    /// Sets and saves a game's background, a row of `chat_background_table`.
    void choose_chat_background(ProductKind, std::size_t row, Preferences const&);

    /// Removes animations that have ended. Returns whether any is still running.
    bool settle(Instant now);
};

} // namespace app
