#pragma once

#include "app/sessions/controller.h"

namespace app {

/// The running client: its state, and the tick that applies the workers' events to that state.
/// Belongs to the UI thread, exists only inside `toolkit::run`, and must outlive the window that it draws.
class Client {
public:
    /// Starts the workers and the first connection, or fills a preview with sample data. Doesn't block.
    explicit Client(Surroundings);

    /// The view function of the main window.
    toolkit::Element render(toolkit::Window&);

    OmbrivantelView& view() { return view_; }

private:
    OmbrivantelView view_;
    ControllerPump pump_;
};

} // namespace app
