/*
 * Draws the bar between two panes and passes presses and double clicks to the layout. A press only
 * begins the drag; movements and the release are handled for the whole window by the frame, since
 * the pointer soon leaves so thin a bar.
 */
#include "app/protocol_viewer/view/splitter.h"

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

constexpr Color at_rest = rgb(0x07131d), under_pointer = rgb(0x1e789e);

Element bar(SplitterKind kind)
{
    // This splitter lies flat and changes a height; the other two stand upright and change a
    // width.
    if (kind == SplitterKind::Bitstream)
        return div().id("protocol-bitstream-splitter").h(splitter_thickness).cursor(Cursor::ResizeY);
    auto const id = kind == SplitterKind::Records ? "record-splitter" : "field-splitter";
    return div().id(id).w(splitter_thickness).cursor(Cursor::ResizeX);
}

} // namespace

Element splitter(PaneLayout& panes, SplitterKind kind, float size)
{
    return bar(kind)
        .fixed()
        .bg(at_rest)
        .hover([](Refinement look) { look.bg(under_pointer); })
        .on_press([panes = &panes, kind, size](Event const& press) { panes->begin_drag(kind, press.position(), size); })
        .on_click([panes = &panes, kind](Event const& click) {
            // The second click of a double click, and further ones, reset the size.
            if (click.clicks > 1)
                panes->reset(kind);
        });
}

} // namespace app::protocol_viewer
