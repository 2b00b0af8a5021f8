#pragma once

#include "toolkit/testing/test_window.h"

namespace gallery {

struct Page {
    std::string name; ///< used for the picture's file and on the command line
    toolkit::Size size{1180, 780};
    /// Makes the view, which owns the page's sample state. Tasks and key bindings may be set up here.
    std::function<toolkit::View()> make_view;
    /// Prepares the page for its picture: hovers, types, lets time pass. Not called in a real window.
    std::function<void(toolkit::TestWindow&)> pose;
};

/// Adds a page to the gallery when defined as a constant in any source file:
///
///     Exhibit const buttons{{.name = "buttons", .make_view = [] { return buttons_view; }}};
struct Exhibit {
    explicit Exhibit(Page);
};

} // namespace gallery
