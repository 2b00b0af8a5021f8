#pragma once

#include "app/sessions/controller.h"

namespace app {

/// The running client: its state, the workers behind it, and the tick that keeps the one in step with the others.
/// It lives on the UI thread, within the toolkit's run, and outlives the window that it draws.
class Client {
public:
    /// Starts the workers and the first connection, or fills a preview with samples. Waits for nothing.
    explicit Client(Surroundings);

    /// The view function of the main window.
    toolkit::Element render(toolkit::Window&);

    OmbrivantelView& view() { return view_; }

private:
    OmbrivantelView view_;
    ControllerPump pump_;
};

} // namespace app
