#pragma once

#include "system/clock.h"
#include "ui/products/modal/textures.h"

namespace ui::modal {

enum class Passage : std::uint8_t { Opening, Closing };

/// The longest time that a modal takes to close. After that, its owner may stop drawing the modal.
inline constexpr Duration closing_time = 260ms;

// Each function returns a box of the panel's size with the panel in it. The transition starts when the box is first
// drawn, and again when `Passage` changes.

toolkit::Element fade_transition(toolkit::Element panel, Passage, toolkit::Size);
/// The panel flickers on behind a scanning rectangle. The transition also restarts when `Dressing` changes.
toolkit::Element sc2_transition(toolkit::Element panel, Passage, toolkit::Size, Dressing);
/// The panel blinks in hard steps.
toolkit::Element scr_transition(toolkit::Element panel, Passage, toolkit::Size);
/// The panel drops in with a small overshoot, and slides away when it closes.
toolkit::Element wc3_transition(toolkit::Element panel, Passage, toolkit::Size);

/// Darkens everything behind a modal. The dimmer covers its parent.
toolkit::Element dimmer_transition(Passage);

} // namespace ui::modal
