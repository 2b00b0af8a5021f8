#pragma once

namespace ui {

/// The sizes of a game card and of the row of cards. The defaults are those of the largest card.
struct GameCardMetrics {
    float width = 320;
    float art_height = 170; ///< the minimum: the art fills any spare height
    float pad_x = 20;
    float pad_top = 18;
    float pad_bottom = 20;
    float gap = 12;
    float title_size = 14.5f;
    float status_size = 13;
    float button_height = 36;
    float badge_size = 9.5f;
    float side_padding = 48; ///< left and right of the row
    float row_gap = 32;
};

inline constexpr GameCardMetrics large_card_metrics;

inline constexpr GameCardMetrics list_card_metrics{
    .width = 280,
    .art_height = 130,
    .pad_x = 16,
    .pad_top = 14,
    .pad_bottom = 16,
    .gap = 10,
    .title_size = 13,
    .status_size = 12,
    .button_height = 32,
    .badge_size = 9,
    .side_padding = 20,
    .row_gap = 28,
};

} // namespace ui
