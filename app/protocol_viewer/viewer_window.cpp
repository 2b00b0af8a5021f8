/*
 * Connects the viewer's state to a toolkit window. The watch on the store calls `refresh`, which
 * asks for a frame only if the viewer reports a change, and the next `render` draws it. The window
 * is known from the first `render` on.
 */
#include "app/protocol_viewer/viewer_window.h"

#include "app/protocol_viewer/capture_watch.h"
#include "app/protocol_viewer/model/protocol_viewer.h"
#include "app/protocol_viewer/view/frame.h"
#include "toolkit/window_handle.h"

namespace app {
namespace {

using namespace protocol_viewer;

class ViewerWindow {
public:
    // The callback holds `this`, so the object must stay at one address.
    explicit ViewerWindow(inspect::CaptureStore& store) : watch_(store, [this] { refresh(); }), viewer_(store) {}

    toolkit::Element render(toolkit::Window& window)
    {
        window_ = toolkit::WindowHandle(window);
        return render_protocol_viewer(viewer_, window);
    }

private:
    void refresh()
    {
        if (viewer_.refresh())
            window_.request_frame();
    }

    CaptureWatch watch_; ///< declared before `viewer_`, so that no record is missed between watching and the first read
    ProtocolViewer viewer_;
    toolkit::WindowHandle window_;
};

} // namespace

toolkit::View protocol_viewer_view(inspect::CaptureStore& store)
{
    // Shared ownership lets copies of the view function use one viewer, which lives as long as the
    // last copy.
    return [viewer = std::make_shared<ViewerWindow>(store)](toolkit::Window& window) { return viewer->render(window); };
}

void open_protocol_viewer_window()
{
    toolkit::open_window({.title = "Ombrivantel Protocol Viewer",
                          .size = PaneLayout::first_window,
                          .min_size = PaneLayout::least_window},
                         protocol_viewer_view(inspect::capture_store()));
}

} // namespace app
