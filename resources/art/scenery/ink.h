// Cut-out shapes for layered pictures: tapering strokes, and trees grown from them.
#pragma once

#include "resources/art/scenery/canvas.h"

#include <initializer_list>

class Ink {
public:
    Ink(int width, int height) : width_(width), height_(height), cover_(size_t(width) * height) {}

    // A stroke from a to b in picture coordinates (u, v), with half widths ra and rb.
    void stroke(Vec3 a, Vec3 b, float ra, float rb);
    // A convex shape; corners run clockwise as seen in the picture.
    void shape(std::initializer_list<Vec3> corners);
    // Draws a tree that branches until its twigs are thinner than `finest`. The twigs bear leaves of size `leaf` (0: a
    // bare tree).
    void grow(Random& random, Vec3 root, float angle, float girth, float length, float finest, float leaf);
    // Fills everything below the line v = edge(u).
    template <class Edge>
    void ground(Edge edge)
    {
        for (int x = 0; x < width_; ++x) {
            float top = pixel_y(edge(((x + 0.5f) / width_ * 2 - 1) * aspect()));
            for (int y = std::max(0, int(top)); y < height_; ++y)
                at(x, y) = std::max(at(x, y), clamp01(y + 1 - top));
        }
    }

    float& at(int x, int y) { return cover_[size_t(y) * width_ + x]; }
    float read(float u, float v) const; // smooth look-up in picture coordinates
    void soften(float radius);          // blur, in pixels of a 1920 px wide picture

private:
    float aspect() const { return float(width_) / height_; }
    float pixel_x(float u) const { return (u / aspect() + 1) * 0.5f * width_; }
    float pixel_y(float v) const { return (1 - v) * 0.5f * height_; }

    int width_, height_;
    std::vector<float> cover_;
};
