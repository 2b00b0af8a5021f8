/*
 * Puts the title bar and the panes together and receives the input that concerns the whole window.
 * Keys go to the pane that has the keyboard, first as navigation and then, if unused, to its
 * search box. Pointer movements either continue the drag of a splitter or let the focus follow the
 * pointer, never both. Without an open record, a short message takes the place of the wire column
 * and the field pane.
 */
#include "app/protocol_viewer/view/frame.h"

#include "app/protocol_viewer/model/protocol_viewer.h"
#include "app/protocol_viewer/view/field_pane.h"
#include "app/protocol_viewer/view/palette.h"
#include "app/protocol_viewer/view/records_pane.h"
#include "app/protocol_viewer/view/splitter.h"
#include "app/protocol_viewer/view/title_bar.h"
#include "app/protocol_viewer/view/wire_column.h"
#include "ui/patterns/presets.h"

namespace app::protocol_viewer {

using namespace toolkit;

namespace {

/// A key event that isn't stopped here reaches the search box, which needs Home, End, Left and Right for its caret.
void handle_key_down(ProtocolViewer& viewer, Event const& key)
{
    auto const pane = viewer.focus.keys_pane();
    // Escape is stopped even if there was no search to clear.
    if (key.key == "escape") {
        viewer.clear_search(pane);
        return key.stop();
    }
    // Keys with a modifier skip navigation, so Shift+Home, for example, can still select text in
    // the search box. navigate tells whether it used the key.
    if (!key.ctrl && !key.alt && !key.shift && !key.super && viewer.navigate(pane, key.key))
        key.stop();
}

void handle_pointer_move(ProtocolViewer& viewer, Event const& move)
{
    // The button may have been released over another program's window.
    if (!move.left_held)
        viewer.panes.end_drag();
    // Returning here keeps the focus where it is while the pointer crosses other panes during a
    // drag.
    if (viewer.panes.dragging())
        return viewer.panes.drag_to(move.position());
    // Movements are heard anywhere, because a drag may leave the window. Outside it, they must not
    // change the focus.
    if (!move.inside)
        return;
    auto pane = viewer.panes.pane_at(move.position());
    // The layout knows only positions, but the field pane isn't drawn without a record, so it
    // can't be hovered.
    if (pane == Pane::Fields && !viewer.tree.record())
        pane.reset();
    viewer.focus.follow_pointer(pane, *move.window);
}

Element empty_state(bool paused)
{
    auto const area = div().flex1().row().center().font_size(14).color(palette::quiet_text);
    return area.child(paused ? "Capture paused" : "Waiting for native traffic");
}

Element body(ProtocolViewer& viewer)
{
    auto& panes = viewer.panes;
    auto const row = div().row().flex1().min_h(0);
    row.child(render_records_pane(viewer)).child(splitter(panes, SplitterKind::Records, panes.record_pane_width()));
    // The wire column and the field pane are built only below this check; the header of the field
    // pane relies on it.
    if (!viewer.tree.record())
        return row.child(empty_state(viewer.paused()));
    return row.child(render_wire_column(viewer))
        .child(splitter(panes, SplitterKind::Fields, panes.field_pane_width()))
        .child(render_field_pane(viewer));
}

} // namespace

Element render_protocol_viewer(ProtocolViewer& viewer, Window& window)
{
    // Stored before body() runs, which asks the layout for the widths of the panes.
    viewer.panes.window = {window.viewport().w, window.viewport().h};
    auto const end_drag = [panes = &viewer.panes](Event const& release) {
        // Releasing another button leaves the drag running.
        if (release.button == Button::Left)
            panes->end_drag();
    };
    return ui::pattern_frame_style()
        .id("protocol-viewer")
        .focus(viewer.focus.root)
        .on_key([viewer = &viewer](Event const& key) { handle_key_down(*viewer, key); })
        .on(
            Event::Move, [viewer = &viewer](Event const& move) { handle_pointer_move(*viewer, move); }, Where::Anywhere)
        .on(Event::Release, end_drag, Where::Anywhere)
        .child(render_title_bar(viewer))
        .child(body(viewer));
}

} // namespace app::protocol_viewer
