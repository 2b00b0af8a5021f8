/*
 * Turns several moments of a view into one picture. A camera shared by the page's view and its
 * pose acts as the switch: while it has no stills the live view is drawn, and once the script has
 * run, the stills are drawn in its place. The script therefore works on the real view, and the
 * sheet appears only with the next frame.
 */
#include "gallery/products/contact_sheet.h"

#include "ui/foundation/fonts.h"

namespace gallery {

using namespace toolkit;

namespace {

constexpr Color ground = rgb(0x070a10);
constexpr Color caption_color = rgb(0x7d8fa8);

Pixels cropped(Pixels const& whole, Rect area)
{
    Pixels part{static_cast<int>(area.w), static_cast<int>(area.h)};
    for (int row = 0; row < part.height; ++row) {
        // Four bytes per pixel, stored row by row: in an image 100 wide, the area at (10, 2)
        // starts at byte 4 × (2 × 100 + 10) = 840. Nothing is checked here, so the area must lie
        // inside the image.
        auto const start =
            whole.rgba.begin() + 4 * ((static_cast<int>(area.y) + row) * whole.width + static_cast<int>(area.x));
        part.rgba.insert(part.rgba.end(), start, start + 4 * part.width);
    }
    return part;
}

Element sheet_of(Camera const& camera)
{
    auto const sheet = div().row().wrap().gap(8);
    for (auto const& still : camera.stills)
        sheet.child(captioned(image(still.image).size(still.size.w, still.size.h), still.caption));
    return stage().child(sheet);
}

} // namespace

void Camera::shoot(TestWindow& window, Rect area, std::string caption)
{
    // Cutting the area to the viewport keeps `cropped` within the image. The still takes its size
    // from the pixels, not from the requested area.
    auto const part = cropped(window.pixels(), area.intersection(window.window().viewport()));
    stills.push_back({picture(part), Size(part.width, part.height), std::move(caption)});
}

Page contact_sheet(std::string name, Size size, std::function<View()> make_view,
                   std::function<void(TestWindow&, Camera&)> script)
{
    auto const developed = std::make_shared<Camera>();
    return {
        .name = std::move(name),
        .size = size,
        .make_view = [=]() -> View {
            return [developed, live = make_view()](Window& window) {
                return developed->stills.empty() ? live(window) : sheet_of(*developed);
            };
        },
        .pose =
            [=](TestWindow& window) {
                // The script fills a camera of its own. Filling the shared one would replace the
                // live view after the first shot.
                Camera camera;
                script(window, camera);
                *developed = std::move(camera);
                window.frame();
            },
    };
}

Element stage()
{
    return div().col().gap(16).pad(20).bg(ground).font(ui::fonts::eurostile);
}

Element captioned(Element subject, std::string_view caption)
{
    return div().col().gap(4).child(subject).child(text(caption).font_size(11).color(caption_color));
}

} // namespace gallery
