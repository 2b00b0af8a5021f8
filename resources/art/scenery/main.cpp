// Paints one background: scenery NAME OUT.png [WIDTH]
#include "resources/art/scenery/scenes.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>

// Looks up the picture named on the command line in a table, lets its painter fill a canvas and
// the film settings, and passes both with the output path to develop. Too few arguments or an
// unknown name print the known names and return 2.
struct Scene {
    char const* name;
    void (*paint)(Canvas&, Film&);
};

static const Scene all_scenes[] = {
    {"deep-nebula", paint_deep_nebula},     {"twilight-planet", paint_twilight_planet},
    {"dune-dusk", paint_dune_dusk},         {"frost-pass", paint_frost_pass},
    {"swarm-horizon", paint_swarm_horizon}, {"torch-hall", paint_torch_hall},
    {"moonlit-wood", paint_moonlit_wood},   {"war-standard", paint_war_standard},
    {"ringed-giant", paint_ringed_giant},   {"amber-drift", paint_amber_drift},
    {"ice-moon", paint_ice_moon},           {"lake-keep", paint_lake_keep},
};

int main(int argc, char** argv)
{
    if (argc >= 3)
        for (Scene const& scene : all_scenes)
            if (!std::strcmp(scene.name, argv[1])) {
                int width = argc > 3 ? std::atoi(argv[3]) : 1920;
                // The height is 5/8 of the width, 1200 for 1920; space.cpp relies on this ratio of
                // 1.6 for its star look-ups.
                Canvas canvas(width, width * 5 / 8);
                Film film;
                scene.paint(canvas, film);
                develop(canvas, film, argv[2], 77);
                return 0;
            }
    std::fprintf(stderr, "usage: scenery NAME OUT.png [WIDTH]\nnames:\n");
    for (Scene const& scene : all_scenes)
        std::fprintf(stderr, "  %s\n", scene.name);
    return 2;
}
