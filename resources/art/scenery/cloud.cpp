/*
 * Works out how much light reaches each foggy cell, then adds up that light along lines of sight.
 * Tracing runs once, after the fog is filled in, and stores its result beside the fog; looking
 * only reads both grids, so many threads can look at once.
 */
#include "resources/art/scenery/cloud.h"

void Cloud::trace(std::vector<Light> const& lights)
{
    // Finds the cell that contains p, the reverse of place(). Outside the grid there is no fog, so
    // nothing is absorbed there.
    auto fog_at = [&](Vec3 p) {
        int x = int((p.x / aspect_ + 1) * 0.5f * cells_across), y = int((p.y / 1.15f + 1) * 0.5f * cells_up);
        int z = int((p.z / depth_ + 0.5f) * cells_deep);
        if (x < 0 || y < 0 || z < 0 || x >= cells_across || y >= cells_up || z >= cells_deep)
            return 0.0f;
        return fog_[index(x, y, z)];
    };
#pragma omp parallel for schedule(dynamic, 2)
    for (int y = 0; y < cells_up; ++y)
        for (int z = 0; z < cells_deep; ++z)
            for (int x = 0; x < cells_across; ++x) {
                size_t i = index(x, y, z);
                if (fog_[i] <= 0)
                    continue;
                Vec3 p = place(x, y, z), sum;
                for (Light const& light : lights) {
                    Vec3 to = light.place - p;
                    float distance = length(to), shade = 0, walked = 0.02f;
                    Vec3 way = to * (1 / distance);
                    // The steps grow with distance, as near fog matters most for detail. Nine
                    // steps cover about half a unit; fog beyond that casts no shadow here.
                    for (int k = 0; k < 9 && walked < distance; ++k) {
                        float stride = 0.018f + 0.009f * k;
                        shade += fog_at(p + way * walked) * stride;
                        walked += stride;
                    }
                    // The 0.05 keeps the light finite for cells very close to a lamp.
                    sum += light.colour * (std::exp(-shade * absorption_ * 1.5f) / (0.05f + distance * distance));
                }
                lit_[i] = sum;
            }
}

Vec3 Cloud::look(float u, float v, float& clear) const
{
    Vec3 sum;
    clear = 1;
    float dz = depth_ / cells_deep;
    // Goes from front to back and stops once less than 1% of the background would show.
    for (int z = 0; z < cells_deep && clear > 0.01f; ++z) {
        float depth = ((z + 0.5f) / cells_deep - 0.5f) * depth_;
        float spread = 1 + 0.1f * depth; // a little perspective
        float px = u * spread, py = v * spread;
        // Grid values belong to cell centres, hence the half. The clamp below leaves room for the
        // right and upper neighbours.
        float gx = (px / aspect_ + 1) * 0.5f * cells_across - 0.5f, gy = (py / 1.15f + 1) * 0.5f * cells_up - 0.5f;
        int x = std::clamp(int(gx), 0, cells_across - 2), y = std::clamp(int(gy), 0, cells_up - 2);
        float fx = gx - x, fy = gy - y;
        size_t a = index(x, y, z), b = index(x, y + 1, z);
        float fog = mix(mix(fog_[a], fog_[a + 1], fx), mix(fog_[b], fog_[b + 1], fx), fy);
        if (fog <= 0.002f)
            continue;
        // Adds threads that are too fine for the grid's resolution.
        Vec3 fine(px * 22, py * 22, depth * 22);
        fog *= std::max(0.0f, 1 + 0.9f * noise(fine) + 0.6f * noise(fine * 2.3f));
        Vec3 lit = mix(mix(lit_[a], lit_[a + 1], fx), mix(lit_[b], lit_[b + 1], fx), fy);
        float part = std::exp(-fog * absorption_ * dz);
        // Each slice adds light in proportion to what it hides, dimmed by the slices before it.
        // Two slices that each let 0.8 through add 0.2 and 0.16 of their light and leave `clear`
        // at 0.64.
        sum += lit * (clear * (1 - part));
        clear *= part;
    }
    return sum;
}
