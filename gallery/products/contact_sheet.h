#pragma once

#include "gallery/page.h"

namespace gallery {

/// Takes pictures of a window at different moments, to show them side by side.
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

/// A page whose picture shows all stills that `script` takes of the view. A real window shows the view itself.
Page contact_sheet(std::string name, toolkit::Size, std::function<toolkit::View()> make_view,
                   std::function<void(toolkit::TestWindow&, Camera&)> script);

/// The dark background of the product pages.
toolkit::Element stage();
toolkit::Element captioned(toolkit::Element, std::string_view caption);

} // namespace gallery
