#pragma once

#include "app/preferences/preferences.h"
#include "system/clock.h"
#include "toolkit/scroll.h"

namespace app {

/// The way of a switch's knob, from 0 for off to 1 for on.
struct SwitchMotion {
    std::optional<Instant> started_at; ///< None while the knob rests.
    Duration duration{};
    float from = 0, to = 0;

    float position(bool on, Instant now) const;
    /// Sets off from wherever the knob is, for a switch that was `on` until now.
    void flip(bool on, Instant now);
};

/// The user's choices, and the state of the modal in which they are made.
struct Settings : StoredSettings {
    static constexpr Duration page_change_time = 240ms;

    SwitchMotion timestamps_motion, join_leave_motion, live_motion;
    bool live_off_unstored = false; ///< The next start would publish again.

    std::size_t settings_page = 0; ///< One for each game, by its number, and then that of the switches.
    toolkit::Scroll settings_scroll = toolkit::new_scroll();
    std::optional<Instant> settings_page_changed_at;
    std::optional<std::size_t> hovered_setting;

    std::string_view chat_background_path(ProductKind) const;
    bool is_on(Setting) const;
    float knob_position(Setting, Instant now) const;

    /// At once, from its top.
    void show_page(std::size_t page);
    /// With a transition, unless it is the page on show.
    void turn_to_page(std::size_t page, Instant now);

    /// Flips a switch, and stores it. It is flipped even if it can't be stored.
    Result<> toggle(Setting, Preferences const&, Instant now);
    /// Takes a row of `chat_background_table` for one game, and stores it.
    void choose_chat_background(ProductKind, std::size_t row, Preferences const&);

    /// Ends the motions whose time is up. Answers whether any goes on.
    bool settle(Instant now);
};

} // namespace app
