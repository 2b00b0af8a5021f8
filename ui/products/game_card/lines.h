#pragma once

#include "toolkit/element.h"
#include "ui/products/game_card/metrics.h"
#include "ui/products/game_card/visual.h"

namespace ui {

/// The data for the two text lines of a card in the games list.
struct GameCardInfo {
    GameCardTexts const* texts = nullptr; ///< from the game's session; null without one
    bool owned = true;
    bool live = true; ///< false in previews, which show sample texts
    GameCardState card_state = GameCardState::Idle;
};

namespace game_card {

struct Identity {
    std::string clan_tag; ///< without brackets; empty for none
    std::string name;
};

struct Availability {
    std::string link; ///< the channel that opens when the user enters the game; may be empty
    std::string detail;
};

Identity account_identity(GameProduct const&, GameCardInfo const&);
Availability availability_texts(GameProduct const&, GameCardInfo const&, GameCardVisual const&);

/// Clan tag, account name and region.
toolkit::Element region_line(GameProduct const&, GameCardInfo const&, GameCardMetrics const&);
/// What the session is doing, or why the game cannot be played here.
toolkit::Element availability_line(GameProduct const&, GameCardInfo const&, GameCardVisual const&,
                                   GameCardMetrics const&);

/// A row of texts that is cut off rather than wrapped.
toolkit::Element text_line(GameCardMetrics const&, toolkit::Color);

} // namespace game_card
} // namespace ui
