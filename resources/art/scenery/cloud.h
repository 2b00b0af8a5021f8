// Lit clouds of gas: a 3D grid is filled with fog once, lights are traced through it, and each pixel sums up the light
// along its line of sight.
#pragma once

#include "resources/art/scenery/canvas.h"

class Cloud {
public:
    struct Light {
        Vec3 place, colour;
    };

    // `density` is called for every cell of a grid that spans the picture, and `depth` in z. `absorption` says how
    // quickly the gas absorbs light.
    template <class Density>
    Cloud(float aspect, float depth, float absorption, std::vector<Light> const& lights, Density density)
        : aspect_(aspect * 1.15f), depth_(depth), absorption_(absorption),
          fog_(size_t(cells_across) * cells_up * cells_deep), lit_(fog_.size())
    {
#pragma omp parallel for schedule(dynamic, 2)
        for (int y = 0; y < cells_up; ++y)
            for (int z = 0; z < cells_deep; ++z)
                for (int x = 0; x < cells_across; ++x)
                    fog_[index(x, y, z)] = std::max(0.0f, density(place(x, y, z)));
        trace(lights);
    }

    // Returns the light along the line of sight at (u, v). `clear` is the visible share of the background.
    Vec3 look(float u, float v, float& clear) const;

private:
    static constexpr int cells_across = 920, cells_up = 576, cells_deep = 30;

    static size_t index(int x, int y, int z)
    {
        return (size_t(y) * cells_deep + z) * cells_across + x;
    }
    Vec3 place(int x, int y, int z) const
    {
        return {((x + 0.5f) / cells_across * 2 - 1) * aspect_, ((y + 0.5f) / cells_up * 2 - 1) * 1.15f,
                ((z + 0.5f) / cells_deep - 0.5f) * depth_};
    }
    void trace(std::vector<Light> const& lights);

    float aspect_, depth_, absorption_;
    std::vector<float> fog_;
    std::vector<Vec3> lit_;
};
