#pragma once

#include "toolkit/testing/test_window.h"

namespace gallery {

struct Page {
    std::string name; ///< of the picture, and on the command line
    toolkit::Size size{1180, 780};
    /// Makes the view, which owns the page's sample state. Tasks and key bindings may be set up here.
    std::function<toolkit::View()> make_view;
    /// Brings the page into the state to be pictured: hovers, types, lets time pass. Not used in a real window.
    std::function<void(toolkit::TestWindow&)> pose;
};

/// A page joins the gallery through a constant in a file of its own:
///
///     Exhibit const buttons{{.name = "buttons", .make_view = [] { return buttons_view; }}};
struct Exhibit {
    explicit Exhibit(Page);
};

} // namespace gallery
