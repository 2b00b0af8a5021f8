#pragma once

#include "toolkit/element.h"
#include "ui/products/buttons.h"
#include "ui/products/game_card/metrics.h"
#include "ui/products/game_card/visual.h"

namespace ui::game_card {

/// A whole card with its sample texts. The games list builds its cards from the parts below.
toolkit::Element compose(GameProduct const&, GameCardVisual const&, GameCardMetrics const&);

/// An empty card: background, border and a glow of the given strength.
toolkit::Element panel(GameProduct const&, GameCardVisual const&, GameCardMetrics const&, float glow);
toolkit::Element status_row(GameProduct const&, GameCardVisual const&, GameCardMetrics const&);
/// The thin progress bar that shows while connecting.
toolkit::Element floor_line(GameProduct const&, GameCardVisual const&);

/// The button with the card's verb, primary on the selected card. A given `label` replaces the verb and disables the
/// button. The button has no listener, since a click anywhere on the card counts.
toolkit::Element action_button(GameProduct const&, GameCardVisual const&, GameCardMetrics const&, ButtonRank,
                               std::optional<std::string_view> label = {});

/// A bar two pixels high in the game's focus colour, filled to `fraction`.
toolkit::Element progress_bar(GameProduct const&, float fraction, toolkit::Color track);

constexpr toolkit::Shadow glow_shadow(toolkit::Color color)
{
    return button_glow(12, color);
}

/// "RETRY NOW" becomes "Retry Now".
std::string title_case_words(std::string_view);

} // namespace ui::game_card
