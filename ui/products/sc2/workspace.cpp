#include "ui/products/sc2/workspace.h"

namespace ui::sc2 {

using namespace toolkit;

namespace {

constexpr float spacing = 22;
constexpr float spacing_under_bar = 19;
/// Darkens the background picture so that text stays readable.
constexpr Color veil = rgb(0x04070b).with_alpha(0.62f);

} // namespace

Element ChannelWorkspace::render() const
{
    auto const body = div().row().flex1().min_w(0).min_h(0).gap(spacing).child(chat).child(roster);
    auto const column =
        div().col().flex1().min_w(0).min_h(0).gap(spacing).pad(spacing_under_bar, spacing, spacing, spacing);
    if (background)
        column.child(image(background).cover().full()).child(div().cover().bg(veil));
    return div().cover().col().child(header).child(column.child(body).child(footer));
}

Element chat_panel()
{
    return div().id("chat-panel").flex1().h(pct(100)).min_w(0).clip();
}

Element crossfade_slot(Element current, Element previous, float progress)
{
    // The current layer is always the first child, so that it keeps its state with or without the fading layer.
    bool const fading = previous && progress < 1;
    float const shown = fading ? std::max(progress, 0.0f) : 1;
    auto const slot = div().cover().child(div().cover().opacity(shown).child(current));
    if (fading)
        slot.child(div().id("fading-out").cover().opacity(1 - shown).child(previous));
    return slot;
}

} // namespace ui::sc2
