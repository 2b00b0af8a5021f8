// Shared by all painted scenes: vectors, noise, a float canvas, post-processing (bloom, grading, grain) and PNG output.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

constexpr float pi = 3.14159265f;

// ---------------------------------------------------------------- vectors

struct Vec3 {
    float x = 0, y = 0, z = 0;
    constexpr Vec3() = default;
    constexpr explicit Vec3(float v) : x(v), y(v), z(v) {}
    constexpr Vec3(float a, float b, float c) : x(a), y(b), z(c) {}
    Vec3& operator+=(Vec3 o)
    {
        x += o.x;
        y += o.y;
        z += o.z;
        return *this;
    }
    Vec3& operator*=(float s)
    {
        x *= s;
        y *= s;
        z *= s;
        return *this;
    }
};

inline Vec3 operator+(Vec3 a, Vec3 b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline Vec3 operator-(Vec3 a, Vec3 b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Vec3 operator-(Vec3 a)
{
    return {-a.x, -a.y, -a.z};
}
inline Vec3 operator*(Vec3 a, Vec3 b)
{
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}
inline Vec3 operator*(Vec3 a, float s)
{
    return {a.x * s, a.y * s, a.z * s};
}
inline Vec3 operator*(float s, Vec3 a)
{
    return a * s;
}
inline float dot(Vec3 a, Vec3 b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline float length(Vec3 a)
{
    return std::sqrt(dot(a, a));
}
inline Vec3 normalize(Vec3 a)
{
    return a * (1.0f / std::max(length(a), 1e-9f));
}
inline Vec3 cross(Vec3 a, Vec3 b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline Vec3 reflect(Vec3 d, Vec3 n)
{
    return d - n * (2 * dot(d, n));
}

inline float clamp01(float v)
{
    return std::clamp(v, 0.0f, 1.0f);
}
inline float mix(float a, float b, float t)
{
    return a + (b - a) * t;
}
inline Vec3 mix(Vec3 a, Vec3 b, float t)
{
    return a + (b - a) * t;
}
inline float step(float lo, float hi, float v)
{ // smooth step from 0 to 1
    float t = clamp01((v - lo) / (hi - lo));
    return t * t * (3 - 2 * t);
}

// An sRGB colour written as 0xRRGGBB, in linear light.
inline Vec3 rgb(uint32_t hex)
{
    auto linear = [](float c) {
        c /= 255;
        return c <= 0.04045f ? c / 12.92f : std::pow((c + 0.055f) / 1.055f, 2.4f);
    };
    return {linear(float(hex >> 16 & 255)), linear(float(hex >> 8 & 255)), linear(float(hex & 255))};
}

// ---------------------------------------------------------------- noise

inline uint32_t hash(uint32_t v)
{
    v = v * 747796405u + 2891336453u;
    v = ((v >> ((v >> 28) + 4)) ^ v) * 277803737u;
    return (v >> 22) ^ v;
}
inline uint32_t hash(int x, int y, int z)
{
    return hash(uint32_t(x) + hash(uint32_t(y) + hash(uint32_t(z))));
}
inline float unit(uint32_t h)
{
    return float(h >> 8) * (1.0f / 16777216.0f);
}

struct Random { // one deterministic stream of numbers
    uint32_t state;
    explicit Random(uint32_t seed) : state(hash(seed)) {}
    float next()
    {
        state = hash(state);
        return unit(state);
    }
    float range(float lo, float hi) { return lo + (hi - lo) * next(); }
};

float noise(Vec3 p);                                  // gradient noise, about -1..1
float fbm(Vec3 p, int octaves, float gain = 0.5f);    // summed noise, about -1..1
float ridged(Vec3 p, int octaves, float gain = 0.5f); // sharp crests, 0..1
float cells(Vec3 p, float* second = nullptr);         // distance to the nearest of many scattered points
float plates(float x, float y);                       // distance from the nearest cell border in the plane
Vec3 warp(Vec3 p, float strength, int octaves);       // p moved by three fbm fields

// ---------------------------------------------------------------- canvas

struct Canvas {
    int width, height;
    std::vector<Vec3> pixels; // linear light, may exceed 1

    Canvas(int w, int h) : width(w), height(h), pixels(size_t(w) * h) {}
    Vec3& at(int x, int y) { return pixels[size_t(y) * width + x]; }

    // Calls shade(u, v) for samples x samples points of every pixel, on all cores. u runs from -aspect to +aspect, v
    // from -1 (bottom) to +1 (top).
    template <class Shade>
    void paint(int samples, Shade shade)
    {
        float aspect = float(width) / height;
#pragma omp parallel for schedule(dynamic, 4)
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                Vec3 sum;
                for (int s = 0; s < samples * samples; ++s) {
                    float dx = (s % samples + 0.5f) / samples, dy = (s / samples + 0.5f) / samples;
                    Vec3 c = shade(((x + dx) / width * 2 - 1) * aspect, 1 - (y + dy) / height * 2);
                    // Very bright samples are limited so that edges stay smooth.
                    c *= 1 / (1 + std::max({c.x, c.y, c.z}) * 0.15f);
                    sum += c;
                }
                sum *= 1.0f / (samples * samples);
                at(x, y) += sum * (1 / std::max(1 - std::max({sum.x, sum.y, sum.z}) * 0.15f, 0.02f));
            }
    }

    Canvas blurred(float radius) const;
};

// Points of light; `density` is stars per 100 x 100 px at 1920 px width.
void add_stars(Canvas& canvas, uint32_t seed, float density, float brightness, float (*visibility)(float u, float v));
// One bright star with a soft halo and faint spikes; position as in Canvas::paint.
void add_beacon(Canvas& canvas, float u, float v, float size, Vec3 colour, float spikes = 1);

struct Film {
    float exposure = 1;
    float bloom = 0.12f; // share of light scattered around bright places
    float saturation = 1;
    float calm = 0.5f;            // how far the middle is darkened and smoothed for text
    float calm_x = 0, calm_y = 0; // centre of the calm area
    float vignette = 0.35f;
    float grain = 1.1f; // in steps of 1/255
};

void develop(Canvas& canvas, Film const& film, std::string const& path, uint32_t seed);
