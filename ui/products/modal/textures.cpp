/*
 * Computes the pictures for modals pixel by pixel and keeps them for reuse. A `ModalTextureCache`
 * method rounds the size to whole logical pixels and asks `cached`, which calls the matching
 * `modal_pixels` function the first time a key is seen. Those functions hand `paint_pixels` a
 * formula that maps a logical position to a `Paint`. The formulas depend on nothing but their
 * arguments, which are also the key, so a stored picture stays valid.
 */
#include "ui/products/modal/textures.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace ui {

using namespace toolkit;

namespace {

/// Device pixels per logical pixel.
constexpr int density = 2;

/// A colour while it is being computed: channels from 0 to 255, alpha from 0 to 1.
struct Paint {
    float red = 0, green = 0, blue = 0, alpha = 0;

    constexpr Paint at(float opacity) const { return {red, green, blue, opacity}; }
};

// Alpha is 0 by default, so this is fully transparent; `black.at(0.3f)` gives a shade.
constexpr Paint black;

Paint blend(Paint from, Paint to, float t)
{
    return {std::lerp(from.red, to.red, t), std::lerp(from.green, to.green, t), std::lerp(from.blue, to.blue, t),
            std::lerp(from.alpha, to.alpha, t)};
}

Paint over(Paint top, Paint below)
{
    // Colours are not premultiplied, so the mix is weighted by the top's share of the combined
    // alpha. With 0.5 over 0.5 the alpha is 0.75 and the top counts for two thirds. Where both are
    // transparent the division would be by zero, hence the test.
    float const alpha = top.alpha + below.alpha * (1 - top.alpha);
    return alpha > 0 ? blend(below, top, top.alpha / alpha).at(alpha) : black;
}

/// Rises linearly from 0 at `from` to 1 at `to`.
float ramp(float value, float from, float to)
{
    return std::clamp((value - from) / (to - from), 0.0f, 1.0f);
}

float length(float x, float y)
{
    return std::sqrt(x * x + y * y);
}

/// Asks `paint_at` for the colour at the logical centre of each device pixel.
Pixels paint_pixels(int columns, int rows, auto const& paint_at)
{
    // The multiplication starts with a `std::size_t`, so that the byte count is not computed in
    // `int`.
    Pixels pixels{columns, rows, std::vector<uint8_t>(std::size_t{4} * columns * rows)};
    auto* out = pixels.rgba.data();
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // With two device pixels per logical one, the first centres are 0.25, 0.75 and 1.25.
            Paint const paint = paint_at((column + 0.5f) / density, (row + 0.5f) / density);
            *out++ = Color::channel(paint.red / 255);
            *out++ = Color::channel(paint.green / 255);
            *out++ = Color::channel(paint.blue / 255);
            *out++ = Color::channel(paint.alpha);
        }
    }
    return pixels;
}

int whole_pixels(float length)
{
    // Rounds to the nearest pixel, so 509.6 and 510.4 share a picture. Zero and negative lengths
    // give 1, which keeps a picture from being empty.
    return std::max(1, static_cast<int>(std::lround(length)));
}

template <class... Key>
Image cached(std::map<std::tuple<Key...>, Image>& images, Pixels (*make)(Key...), Key... key)
{
    // The lookup inserts an empty image for a new key, and the test below fills it. Entries are
    // not removed, so a cache grows with the number of different sizes it is asked for.
    auto& image = images[{key...}];
    if (!image)
        image = picture(make(key...));
    return image;
}

} // namespace

Pixels modal_pixels::scanlines(int height, Dressing dressing)
{
    Paint const line = black.at(dressing == Dressing::Alarm ? 0.28f : 0.1f);
    // The last of every four logical pixels is dark. That is rows 6 and 7 of each eight in the
    // picture, with centres at 3.25 and 3.75.
    return paint_pixels(1, height * density, [line](float, float y) { return std::fmod(y, 4.0f) >= 3 ? line : black; });
}

Pixels modal_pixels::vignette()
{
    constexpr int side = 128;
    return paint_pixels(side * density, side * density, [](float x, float y) {
        // The offset from the middle is at most 0.5 each way. A corner has a distance of about
        // 0.62 and gets the full shade of 0.3; the middle of the left edge has 0.42 and gets about
        // 0.025; below 0.4 there is none.
        float const distance = length((x / side - 0.5f) / 1.2f, (y / side - 0.5f) / 1.1f);
        return black.at(0.3f * ramp(distance, 0.4f, 0.6f));
    });
}

Pixels modal_pixels::hazard_stripes(int width)
{
    static constexpr Paint yellow{232, 168, 56, 1}, soot{26, 13, 5, 1};
    constexpr float stripe = 10;
    // The colour depends on the sum of x and y, which slants the stripes by 45 degrees. The
    // pattern repeats after 20 pixels along the width.
    return paint_pixels(width * density, stripes_height * density,
                        [](float x, float y) { return std::fmod(x + y, 2 * stripe) < stripe ? yellow : soot; });
}

// An oval of light centred on the strip's outer edge, crossed by slanted hairlines that fade sooner than the light.
Pixels modal_pixels::sc2_strip(int width, StripEdge edge, Dressing dressing)
{
    struct Hues {
        Paint centre, rim, hairline;
    };
    struct Strengths {
        float centre, rim, hairline;
    };
    bool const alarm = dressing == Dressing::Alarm;
    auto const hue = alarm ? Hues{{240, 160, 48}, {140, 80, 20}, {255, 194, 94}}
                           : Hues{{64, 150, 232}, {28, 80, 150}, {90, 170, 240}};
    // The edge is tested first, so a bottom strip has the same strength in either dressing and
    // differs in hue alone.
    auto const strength = edge == StripEdge::Bottom ? Strengths{0.22f, 0.09f, 0.06f}
                          : alarm                   ? Strengths{0.26f, 0.10f, 0.07f}
                                                    : Strengths{0.32f, 0.13f, 0.09f};
    constexpr float slant_cos = 0.9063078f, slant_sin = 0.4226183f; // cosine and sine of 25 degrees
    constexpr float hairline_spacing = 7;

    return paint_pixels(width * density, strip_height * density, [=](float x, float y) {
        float const across = x / width - 0.5f;
        // Zero at the strip's outer edge. It runs from 0 to 1 in a top strip and from -1 to 0 in a
        // bottom one; the sign is lost when `length` squares it.
        float const down = y / strip_height - (edge == StripEdge::Top ? 0 : 1);
        float const distance = length(across / 0.7f, down / 1.3f);
        // The hue moves from centre to rim up to a distance of 0.55, and from there to 0.8 the
        // alpha drops to zero.
        Paint light = blend(hue.centre.at(strength.centre), hue.rim.at(strength.rim), ramp(distance, 0, 0.55f));
        light.alpha *= 1 - ramp(distance, 0.55f, 0.8f);
        // Measured along the slanted axis, each 7 pixels begin with one pixel of hairline; the
        // other six show the light alone.
        if (std::fmod(slant_cos * x + slant_sin * y, hairline_spacing) >= 1)
            return light;
        // A narrower oval than that of the light. Hairlines are at full strength up to 0.2 and
        // gone at 0.75.
        float const faded = ramp(length(across / 0.65f, down / 1.1f), 0.2f, 0.75f);
        return over(hue.hairline.at(strength.hairline * (1 - faded)), light);
    });
}

// Torchlight from the middle of the top edge, over a shade that rises from the middle of the bottom edge.
Pixels modal_pixels::wc3_panel(int width, int height, Dressing dressing)
{
    bool const alarm = dressing == Dressing::Alarm;
    Paint const torch = alarm ? Paint{200, 60, 30, 0.16f} : Paint{232, 200, 116, 0.08f};
    // The corner farthest from the torch is at (±1, 1) in the coordinates below, the square root
    // of 2 away. The reach is a share of that distance: 0.6 gives about 0.85, so the torch does
    // not light the middle of the bottom edge at 1.
    float const torch_reach = (alarm ? 0.6f : 0.55f) * std::numbers::sqrt2_v<float>;
    constexpr float shade_reach = 0.6f * std::numbers::sqrt2_v<float>;

    return paint_pixels(width * density, height * density, [=](float x, float y) {
        // `across` runs from -1 to 1 and `down` from 0 to 1, whatever the panel's size, so the
        // pools of light and shade stretch with the panel.
        float const across = 2 * x / width - 1, down = y / height;
        float const light = 1 - ramp(length(across, down), 0, torch_reach);
        float const shade = 1 - ramp(length(across, 1 - down), 0, shade_reach);
        return over(torch.at(torch.alpha * light), black.at(0.5f * shade));
    });
}

Image ModalTextureCache::scanlines(float height)
{
    // Shares its map with `alarm_scanlines`; the dressing in the key keeps the two apart.
    return cached(scanlines_, modal_pixels::scanlines, whole_pixels(height), Dressing::Normal);
}

Image ModalTextureCache::alarm_scanlines(float height)
{
    return cached(scanlines_, modal_pixels::scanlines, whole_pixels(height), Dressing::Alarm);
}

Image ModalTextureCache::vignette()
{
    // The key is an empty tuple, so this map holds at most one picture.
    return cached(vignette_, modal_pixels::vignette);
}

Image ModalTextureCache::hazard_stripes(float width)
{
    return cached(stripes_, modal_pixels::hazard_stripes, whole_pixels(width));
}

Image ModalTextureCache::sc2_strip(float width, StripEdge edge, Dressing dressing)
{
    return cached(strips_, modal_pixels::sc2_strip, whole_pixels(width), edge, dressing);
}

Image ModalTextureCache::wc3_panel(float width, float height, Dressing dressing)
{
    return cached(panels_, modal_pixels::wc3_panel, whole_pixels(width), whole_pixels(height), dressing);
}

} // namespace ui
