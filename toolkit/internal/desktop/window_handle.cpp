/*
 * Refers weakly to a window found by its address among the open ones; for a window that isn't
 * listed or no longer exists, requests do nothing.
 */
#include "toolkit/window_handle.h"

#include "toolkit/internal/desktop/application_state.h"
#include "toolkit/internal/scene/scene.h"

namespace toolkit {

WindowHandle::WindowHandle(Window const& window)
{
    for (auto const& open : application_state().windows)
        if (open.get() == &window)
            window_ = open;
}

void WindowHandle::request_frame() const
{
    if (auto const window = window_.lock())
        window->request_frame();
}

} // namespace toolkit
