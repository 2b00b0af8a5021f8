#pragma once

#include <memory>

namespace toolkit {

class Window;

/// Names a window to whoever may outlive it: a task, a text input, a worker's answer. The default names none.
class WindowHandle {
public:
    WindowHandle() = default;
    explicit WindowHandle(Window const&);

    /// Asks that window alone for a frame, if it is still open.
    void request_frame() const;

private:
    std::weak_ptr<Window> window_;
};

} // namespace toolkit
