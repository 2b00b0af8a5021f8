#pragma once

#include "system/clock.h"
#include "ui/products/modal/textures.h"

namespace ui::modal {

enum class Passage : std::uint8_t { Opening, Closing };

/// No modal takes longer to close: after this its owner may stop drawing it.
inline constexpr Duration closing_time = 260ms;

// Each transition returns a box of the panel's size that holds it. It starts with the first frame that draws it, and
// again when the passage changes.

toolkit::Element fade_transition(toolkit::Element panel, Passage, toolkit::Size);
/// Powers up with a flicker behind a scanning rectangle; plays again when the dressing changes.
toolkit::Element sc2_transition(toolkit::Element panel, Passage, toolkit::Size, Dressing);
/// Blinks in hard steps.
toolkit::Element scr_transition(toolkit::Element panel, Passage, toolkit::Size);
/// Drops in with a small overshoot, and slides away.
toolkit::Element wc3_transition(toolkit::Element panel, Passage, toolkit::Size);

/// The veil over everything behind a modal. It covers its parent.
toolkit::Element dimmer_transition(Passage);

} // namespace ui::modal
