#pragma once

#include "gallery/page.h"

namespace gallery {

/// Takes stills of a window, for states that no single frame can show together.
class Camera {
public:
    struct Still {
        toolkit::Image image;
        toolkit::Size size;
        std::string caption;
    };

    void shoot(toolkit::TestWindow&, toolkit::Rect area, std::string caption);

    std::vector<Still> stills;
};

/// In a real window the page is `make_view` itself. Its picture is the stills that `script` takes of that view, in
/// rows.
Page contact_sheet(std::string name, toolkit::Size, std::function<toolkit::View()> make_view,
                   std::function<void(toolkit::TestWindow&, Camera&)> script);

/// The dark ground that the product pages stand on.
toolkit::Element stage();
toolkit::Element captioned(toolkit::Element, std::string_view caption);

} // namespace gallery
