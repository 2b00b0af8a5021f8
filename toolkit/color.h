#pragma once

#include <cstdint>

namespace toolkit {

/// Red, green, blue and alpha, packed as 0xRRGGBBAA. The default is no colour at all.
struct Color {
    uint32_t rgba = 0;

    constexpr float alpha() const { return static_cast<float>(rgba & 0xff) / 255; }
    constexpr Color with_alpha(float alpha) const { return {(rgba & ~0xffu) | channel(alpha)}; }
    constexpr Color fade(float factor) const { return with_alpha(alpha() * factor); }
    bool operator==(Color const&) const = default;

    /// The byte nearest to a fraction of 0 to 1.
    static constexpr uint32_t channel(float fraction)
    {
        return fraction >= 1 ? 255 : fraction > 0 ? static_cast<uint32_t>(fraction * 255 + 0.5f) : 0;
    }
};

constexpr Color rgb(uint32_t rrggbb)
{
    return {rrggbb << 8 | 0xff};
}
constexpr Color rgba(uint32_t rrggbbaa)
{
    return {rrggbbaa};
}

/// Hue, saturation, lightness and alpha, each from 0 to 1.
constexpr Color hsla(float hue, float saturation, float lightness, float alpha)
{
    float const reach = saturation * (lightness < 0.5f ? lightness : 1 - lightness);
    auto const component = [=](float turn) {
        float const twelfths = turn + hue * 12;
        float const k = twelfths >= 12 ? twelfths - 12 : twelfths;
        float const ramp = k < 6 ? k - 3 : 9 - k;
        return Color::channel(lightness - reach * (ramp < -1 ? -1 : ramp > 1 ? 1 : ramp));
    };
    return {component(0) << 24 | component(8) << 16 | component(4) << 8 | Color::channel(alpha)};
}

/// Blends each channel: `from` at `t` = 0, `to` at `t` = 1.
constexpr Color mix(Color from, Color to, float t)
{
    Color mixed;
    for (int shift = 0; shift < 32; shift += 8) {
        auto const a = static_cast<float>(from.rgba >> shift & 0xff), b = static_cast<float>(to.rgba >> shift & 0xff);
        mixed.rgba |= Color::channel((a + (b - a) * t) / 255) << shift;
    }
    return mixed;
}

/// A linear gradient. At 0 degrees it runs upwards, at 90 to the right, at 180 downwards.
struct Gradient {
    float angle = 180;
    Color from, to;
    float from_at = 0, to_at = 1;
};

/// An outer shadow isn't drawn under its box. An inset shadow is drawn over the background of its box.
struct Shadow {
    Color color;
    float dx = 0, dy = 0, blur = 0, spread = 0;
    bool inset = false;
};

} // namespace toolkit
