/*
 * Draws silhouettes as a grid of coverage from 0 to 1, made of tapered strokes, filled shapes and
 * branching plants built from strokes. Each mark keeps the larger of the old and new coverage, so
 * overlaps do not build up and the order of drawing does not matter. Softening blurs what has been
 * drawn so far, and reading blends between pixels.
 */
#include "resources/art/scenery/ink.h"

void Ink::stroke(Vec3 a, Vec3 b, float ra, float rb)
{
    float scale = height_ * 0.5f;
    float ax = pixel_x(a.x), ay = pixel_y(a.y), bx = pixel_x(b.x), by = pixel_y(b.y);
    ra *= scale;
    rb *= scale;
    // The lower limit on the squared length lets a stroke with equal ends become a round dot
    // instead of dividing by zero.
    float reach = std::max(ra, rb) + 1, dx = bx - ax, dy = by - ay, len2 = std::max(dx * dx + dy * dy, 1e-6f);
    int x0 = std::max(0, int(std::min(ax, bx) - reach)), x1 = std::min(width_ - 1, int(std::max(ax, bx) + reach));
    int y0 = std::max(0, int(std::min(ay, by) - reach)), y1 = std::min(height_ - 1, int(std::max(ay, by) + reach));
    for (int y = y0; y <= y1; ++y)
        for (int x = x0; x <= x1; ++x) {
            float px = x + 0.5f - ax, py = y + 0.5f - ay, t = clamp01((px * dx + py * dy) / len2);
            float d = std::hypot(px - dx * t, py - dy * t), r = mix(ra, rb, t);
            // A line thinner than a pixel fades instead of breaking up: a radius of 0.25 covers at
            // most half. Thicker lines get an edge one pixel wide, with half coverage exactly at
            // the radius.
            float cover = r < 0.5f ? clamp01(1 - d) * r * 2 : clamp01(r - d + 0.5f);
            at(x, y) = std::max(at(x, y), cover);
        }
}

void Ink::shape(std::initializer_list<Vec3> corners)
{
    std::vector<Vec3> p;
    float x0 = 1e9f, y0 = 1e9f, x1 = 0, y1 = 0;
    for (Vec3 c : corners) {
        p.push_back({pixel_x(c.x), pixel_y(c.y), 0});
        x0 = std::min(x0, p.back().x), y0 = std::min(y0, p.back().y);
        x1 = std::max(x1, p.back().x), y1 = std::max(y1, p.back().y);
    }
    for (int y = std::max(0, int(y0) - 1); y <= std::min(height_ - 1, int(y1) + 1); ++y)
        for (int x = std::max(0, int(x0) - 1); x <= std::min(width_ - 1, int(x1) + 1); ++x) {
            // The largest signed distance to any side; negative means inside. This needs a convex
            // outline with distinct neighbouring corners, in the order (0,0), (1,0), (1,1), (0,1)
            // in pixel coordinates.
            float outside = -1e9f;
            for (size_t i = 0; i < p.size(); ++i) {
                Vec3 side = p[(i + 1) % p.size()] - p[i];
                outside =
                    std::max(outside, (side.y * (x + 0.5f - p[i].x) - side.x * (y + 0.5f - p[i].y)) / length(side));
            }
            at(x, y) = std::max(at(x, y), clamp01(0.5f - outside));
        }
}

// Draws one branch in six bent pieces, then calls itself for twigs and for two forks. Children are
// always thinner, so a `finest` above 0 ends the recursion. All branches share one random stream,
// so an extra draw changes everything grown after it.
void Ink::grow(Random& random, Vec3 root, float angle, float girth, float length, float finest, float leaf)
{
    if (girth < finest) { // leaves, in loose tufts
        for (int i = 0; i < 9 && leaf > 0; ++i) {
            float turn = random.range(-3.1f, 3.1f), far = leaf * random.range(0.3f, 3.0f),
                  size = leaf * random.range(0.5f, 1.0f);
            Vec3 at = root + Vec3(std::sin(turn), std::cos(turn) * 0.8f, 0) * far;
            stroke(at, at + Vec3(random.range(-1, 1), random.range(-1, 0.4f), 0) * size, size * 0.42f, size * 0.12f);
        }
        return;
    }
    int parts = 6;
    Vec3 p = root;
    float r = girth;
    for (int i = 0; i < parts; ++i) {
        // An angle of 0 points up, and the sine term slowly bends a leaning branch back towards
        // it.
        angle += random.range(-0.20f, 0.20f) - 0.04f * std::sin(angle);
        Vec3 next = p + Vec3(std::sin(angle), std::cos(angle), 0) * (length / parts);
        float thinner = r * 0.93f;
        stroke(p, next, r, thinner);
        if (i > 0 && random.next() < 0.55f) { // side twigs
            float turn = (random.next() < 0.5f ? -1 : 1) * random.range(0.6f, 1.25f);
            grow(random, next, angle + turn, thinner * random.range(0.28f, 0.5f), length * random.range(0.45f, 0.75f),
                 finest, leaf);
        }
        p = next;
        r = thinner;
    }
    float fork = random.range(0.22f, 0.5f), share = random.range(0.55f, 0.8f);
    // The branch has thinned to about 65% by now. The forks' shares add up to 1.25: a girth of 0.1
    // with a share of 0.65 continues as about 0.042 and 0.039.
    grow(random, p, angle + fork * (1.2f - share), r * share, length * random.range(0.72f, 0.92f), finest, leaf);
    grow(random, p, angle - fork * share, r * (1.25f - share), length * random.range(0.62f, 0.86f), finest, leaf);
}

float Ink::read(float u, float v) const
{
    float x = std::clamp(pixel_x(u) - 0.5f, 0.0f, width_ - 1.001f),
          y = std::clamp(pixel_y(v) - 0.5f, 0.0f, height_ - 1.001f);
    int ix = int(x), iy = int(y);
    float const* row = &cover_[size_t(iy) * width_ + ix];
    // In the last column or row the neighbour is the pixel itself, which keeps the reads inside
    // the grid.
    int right = ix + 1 < width_ ? 1 : 0, below = iy + 1 < height_ ? width_ : 0;
    return mix(mix(row[0], row[right], x - ix), mix(row[below], row[below + right], x - ix), y - iy);
}

void Ink::soften(float radius)
{
    Canvas copy(width_, height_);
    for (size_t i = 0; i < cover_.size(); ++i)
        copy.pixels[i].x = cover_[i];
    // The radius is in pixels at a width of 1920. Only the x channel carries coverage through the
    // blur.
    copy = copy.blurred(radius * width_ / 1920);
    for (size_t i = 0; i < cover_.size(); ++i)
        cover_[i] = copy.pixels[i].x;
}
