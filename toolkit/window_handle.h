#pragma once

#include <memory>

namespace toolkit {

class Window;

/// A weak reference to a window, for tasks and text inputs that may outlive the window. The default refers to none.
class WindowHandle {
public:
    WindowHandle() = default;
    explicit WindowHandle(Window const&);

    /// Asks this window for a frame, if it is still open.
    void request_frame() const;

private:
    std::weak_ptr<Window> window_;
};

} // namespace toolkit
