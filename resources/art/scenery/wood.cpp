// Backgrounds made of layers of cut-out shapes with haze between them.
#include "resources/art/scenery/ink.h"
#include "resources/art/scenery/scenes.h"

// ------------------------------------------------------------ moonlit wood

void paint_moonlit_wood(Canvas& canvas, Film& film)
{
    // Everything in a layer follows from near, which runs 0, 0.2 … 1. Size then goes from 0.35 to
    // 1.85, the floor sinks from -0.34 to -0.86, and the trunk count drops 26, 21, 17, 13, 9, 5.
    constexpr int layer_count = 6;
    const Vec3 moon(0.62f, 0.46f, 0);
    std::vector<Ink> layers, edges;
    float floors[layer_count];
    for (int i = 0; i < layer_count; ++i) { // from the farthest to the nearest
        Ink ink(canvas.width, canvas.height);
        // Each layer has its own seed, so extra draws in one layer leave the trunks of the others
        // where they were.
        Random random(400 + i);
        float near = float(i) / (layer_count - 1), size = 0.35f + 1.5f * near * near;
        float floor = -0.34f - 0.52f * near;
        floors[i] = floor;
        int count = int(26 - 21 * near);
        for (int k = 0; k < count; ++k) {
            // Each trunk gets its own cell, 3.5 / count wide, and stays in the middle 70% of it,
            // so neighbours cannot coincide. With 5 trunks a cell is 0.7 wide and the closest pair
            // is 0.21 apart.
            float u = -1.75f + 3.5f * (k + random.range(0.15f, 0.85f)) / count;
            // This holds for layers 3 to 5 (near 0.6, 0.8 and 1). A trunk at u = 0.3 moves to
            // somewhere between 1.0 and 1.55 on the same side, which gives up the even spacing but
            // keeps the moon in view.
            if (near > 0.55f && std::fabs(u) < 0.95f)
                u = std::copysign(1.0f + 0.55f * random.next(), u); // clearing
            float girth = size * random.range(0.022f, 0.045f), foot = floor + random.range(-0.05f, 0.02f);
            for (int side : {-1, 1}) // roots
                ink.stroke({u, foot + girth * 2.5f, 0}, {u + side * girth * 2.4f, foot - girth * 0.8f, 0}, girth * 0.7f,
                           girth * 0.15f);
            ink.grow(random, {u, foot - 0.02f, 0}, random.range(-0.07f, 0.07f), girth,
                     size * random.range(0.50f, 0.75f), 0.0012f + 0.0014f * near, k % 3 ? 0.0035f + 0.0065f * near : 0);
        }
        ink.ground([&](float u) {
            // The clamp lets grass only raise the floor. Its frequency falls as size grows, from
            // about 203 in the farthest layer to 87 in the nearest, so distant blades look finer
            // as well as shorter.
            float grass = std::max(0.0f, noise({u * (60 + 50 / size), i * 3.0f, 1})) * 0.03f * size;
            return floor + 0.07f * size * noise({u * 1.3f / size, i * 7.0f, 2}) + grass;
        });
        // Two masks are kept for each layer: the crisp one decides what covers a pixel, the
        // softened copy feeds the rim light and the light shafts. They are pushed together so that
        // index i matches floors[i] in both.
        Ink edge = ink;
        edge.soften(3 + 5 * near);
        layers.push_back(ink);
        edges.push_back(edge);
    }

    auto sky = [&](float u, float v) {
        float d = std::hypot(u - moon.x, v - moon.y);
        float clouds = fbm(warp({u * 1.3f, v * 2.6f, 3}, 0.6f, 3), 6);
        Vec3 c = mix(rgb(0x173347), rgb(0x070f1c), step(-0.3f, 0.95f, v + 0.25f * clouds));
        c += rgb(0x9ccbe0) * (0.13f * std::exp(-d * 3.6f) + 0.020f * std::exp(-d * 1.2f)) * (1 + 1.1f * clouds);
        // The limits of step are given from high to low, so the disc fades in between radius 0.105
        // and 0.100 rather than ending in a hard edge.
        if (d < 0.105f) {
            Vec3 face((u - moon.x) * 14, (v - moon.y) * 14, 5);
            c = mix(c, rgb(0xeaf4ff) * (1.15f + 0.7f * fbm(face, 5)), step(0.105f, 0.100f, d));
        }
        return c;
    };
    // Returns how much moonlight passes through the trees at a place.
    auto gap = [&](float u, float v) {
        float open = 1;
        // Only the four farthest layers block light. Full cover in one leaves 0.2 of it, in two
        // 0.04, so shafts dim behind several trunks without going fully black.
        for (int i = 0; i < 4; ++i)
            open *= 1 - 0.8f * edges[i].read(u, v);
        return open * std::exp(-2.6f * std::hypot(u - moon.x, v - moon.y));
    };
    canvas.paint(1, [&](float u, float v) {
        Vec3 c = sky(u, v);
        // The jitter shifts the 40 samples along the ray by up to one step, which turns visible
        // bands into fine grain. It is hashed from the position, so it does not depend on the
        // order in which pixels are painted.
        float shaft = 0, jitter = unit(hash(int(u * 4000), int(v * 4000), 9));
        for (int k = 0; k < 40; ++k) {
            // Samples run from the pixel towards the moon and stop short of it, at 0.92 of the
            // way. Those nearer the pixel weigh more.
            float t = (k + jitter) / 40 * 0.92f;
            shaft += gap(mix(u, moon.x, t), mix(v, moon.y, t)) * (1 - 0.5f * t);
        }
        shaft /= 40;
        // Layers are blended from back to front, each followed by its own mist, so the mist of one
        // layer is hidden by the trunks of the next.
        for (int i = 0; i < layer_count; ++i) {
            float near = float(i) / (layer_count - 1), cover = layers[i].read(u, v);
            // Trunks catch light on the side that faces the moon.
            Vec3 to = normalize(Vec3(moon.x - u, moon.y - v, 0)) * (0.006f + 0.010f * near);
            // The rim is the soft cover here minus the cover a little closer to the moon. With 0.9
            // here and 0.3 there it is 0.6; on the far side of a trunk the difference is negative
            // and is clamped to 0.
            float rim = clamp01(edges[i].read(u, v) - edges[i].read(u + to.x, v + to.y)) *
                        std::exp(-1.1f * std::hypot(moon.x - u, moon.y - v));
            // Near the layer's floor the rim drops to 0.12 of its strength, otherwise the ragged
            // grass line would light up as strongly as the trunks.
            rim *= 0.12f + 0.88f * step(floors[i] + 0.02f, floors[i] + 0.12f, v);
            float bark = 0.8f + 0.5f * noise({u * 90 / (1 + near), v * 11, i * 5.0f});
            Vec3 wood = mix(rgb(0x1c3646), rgb(0x03060a), std::pow(near, 0.5f)) * bark + rgb(0xa8d8f0) * (rim * 0.75f);
            c = mix(c, wood, cover);
            // Mist lies between the layers and thickens towards the ground.
            float low = step(0.25f, -0.55f, v + 0.35f * fbm({u * 1.5f + i, v * 3.2f, i * 2.0f}, 4));
            Vec3 mist = rgb(0x2c5266) * 0.30f + rgb(0xa5d5e6) * (shaft * 0.85f);
            // The weight shrinks with nearness: where low is 1 it is 0.52 for the farthest layer,
            // about 0.25 for the third and 0 for the nearest, which stays clear.
            c = mix(c, mist, (0.10f + 0.42f * low) * (1 - near) * (1 - 0.5f * near));
        }
        return c + rgb(0x9fd2e8) * (shaft * shaft * 1.8f);
    });
    Random random(77);
    for (int i = 0; i < 46; ++i) { // fireflies, mostly at the sides
        float u = random.range(-1.55f, 1.55f), v = -0.25f - 0.6f * random.next();
        // Three quarters of those within 0.7 of the centre are dropped, so about 30 of the 46 are
        // drawn on average.
        if (std::fabs(u) < 0.7f && random.next() < 0.75f)
            continue;
        add_beacon(canvas, u, v, random.range(0.7f, 1.7f), Vec3(0.75f, 0.95f, 0.25f) * random.range(0.15f, 0.75f), 0);
    }
    film.exposure = 0.78f;
    film.calm = 0.45f;
    film.calm_x = -0.15f;
}

// ------------------------------------------------------------ war standard

// The sign on the banner: a column of three lozenges, the middle one framed.
static float banner_sign(float x, float y)
{
    // The result is negative inside the lozenge. Its half width is size / 1.25 and its half height
    // size / 0.80, so size 0.135 reaches 0.108 sideways and 0.169 up.
    auto lozenge = [&](float cy, float size) { return std::fabs(x) * 1.25f + std::fabs(y - cy) * 0.80f - size; };
    // Taking the absolute value turns the filled shape into an outline, negative only within 0.026
    // of the edge. The frame's tip reaches 0.351 and the upper lozenge starts at 0.354, so
    // enlarging either makes them touch.
    float frame = std::fabs(lozenge(0, 0.255f)) - 0.026f;
    // The smallest value is negative if a point lies in at least one part, which joins the parts
    // into one sign.
    return std::min({frame, lozenge(0, 0.135f), lozenge(0.46f, 0.085f), lozenge(-0.46f, 0.085f)});
}

// Draws the silhouettes into three masks first, then colours each pixel from back to front: sky,
// camp, staff, haze, cloth and near ground. One Random serves tents, spears, lights and embers in
// turn, so an added draw changes all that come after it.
void paint_war_standard(Canvas& canvas, Film& film)
{
    const Vec3 pole(0.98f, 0, 0);
    Ink far(canvas.width, canvas.height), near(canvas.width, canvas.height), staff(canvas.width, canvas.height);
    Random random(9);
    auto far_hill = [](float u) { return -0.50f + 0.10f * noise({u * 0.9f, 1, 3}) + 0.03f * noise({u * 4, 2, 3}); };
    auto hill = [](float u) {
        return -0.74f + 0.26f * step(0.05f, 1.25f, u) + 0.05f * noise({u * 2.2f, 5, 1}) +
               0.006f * std::fabs(noise({u * 90, 7, 1}));
    };
    far.ground(far_hill);
    Vec3 tents[9]; // x, y and size
    for (Vec3& tent : tents) {
        // The pointer difference is the tent's index, so the loop must go by reference. One tent
        // per ninth of the span keeps them ordered from left to right, which the lights placed
        // between neighbours rely on.
        tent.x = -1.5f + 1.95f * (&tent - tents + random.range(0.1f, 0.9f)) / 9;
        tent.y = far_hill(tent.x) - 0.02f;
        tent.z = random.range(0.055f, 0.095f);
    }
    for (int i = 0; i < 9; ++i) {
        float u = tents[i].x, size = tents[i].z, v = tents[i].y;
        float eaves = v + size * 0.42f, brow = v + size * 0.74f; // low walls under a slack roof
        // Walls, roof and peak share their corners at eaves and brow, so no sky shows between
        // them. The roof moves in 0.64 of size over a rise of 0.32, the peak 0.30 over 0.41, which
        // makes the sagging outline.
        far.shape({{u - size * 0.94f, eaves, 0},
                   {u + size * 0.94f, eaves, 0},
                   {u + size, v - 0.02f, 0},
                   {u - size, v - 0.02f, 0}});
        far.shape({{u - size * 0.30f, brow, 0},
                   {u + size * 0.30f, brow, 0},
                   {u + size * 0.94f, eaves, 0},
                   {u - size * 0.94f, eaves, 0}});
        far.shape({{u, v + size * 1.15f, 0}, {u + size * 0.30f, brow, 0}, {u - size * 0.30f, brow, 0}});
        far.stroke({u, v, 0}, {u, v + size * 1.38f, 0}, 0.0022f, 0.0012f);
    }
    near.ground(hill);
    for (int i = 0; i < 15; ++i) { // spears left standing in the ground
        // Nine spears stand on the right and six at the far left, leaving -0.95 to 0.45 open for
        // the view of the camp.
        float u = i < 9 ? random.range(0.45f, 1.58f) : random.range(-1.6f, -0.95f), lean = random.range(-0.09f, 0.09f);
        float tall = random.range(0.32f, 0.62f), v = hill(u) - 0.02f;
        // The head is built along the shaft's own direction, so it stays in line however much the
        // spear leans.
        Vec3 tip(u + lean * tall * 1.5f, v + tall, 0), along = normalize(tip - Vec3(u, v, 0));
        near.stroke({u, v, 0}, tip, 0.0042f, 0.0036f);
        near.stroke(tip, tip + along * 0.035f, 0.0100f, 0.0095f);
        near.stroke(tip + along * 0.035f, tip + along * 0.085f, 0.0095f, 0.0004f);
    }
    staff.stroke({pole.x - 0.13f, hill(pole.x) - 0.05f, 0}, {pole.x - 0.10f, 0.90f, 0}, 0.0125f, 0.0090f);
    staff.stroke({pole.x - 0.10f, 0.90f, 0}, {pole.x - 0.10f, 0.955f, 0}, 0.017f, 0.0004f);
    // The bar climbs 0.045 over 0.64, a slope of about 0.07. The top edge of the cloth uses the
    // same slope in the paint step, so change both together or the cloth leaves the bar.
    staff.stroke({pole.x - 0.44f, 0.755f, 0}, {pole.x + 0.20f, 0.80f, 0}, 0.0080f, 0.0070f);
    Ink edge = near;
    edge.soften(4);

    const Vec3 camp(-0.75f, -0.52f, 0);
    auto sky = [&](float u, float v) {
        float smoke = fbm(warp({u * 1.1f + 0.4f * v, v * 2.2f, 6}, 0.9f, 4), 6);
        Vec3 c = mix(rgb(0x6b3420), rgb(0x1c1a26), step(-0.62f, 0.15f, v - 0.18f * smoke));
        c = mix(c, rgb(0x0a0c14), step(0.0f, 1.0f, v + 0.15f * smoke));
        float glow = std::exp(-2.1f * std::hypot((u - camp.x) * 0.75f, v - camp.y));
        c += rgb(0xff8030) * (glow * (0.42f + 0.75f * smoke));
        return c * (0.85f + 0.5f * smoke);
    };
    canvas.paint(2, [&](float u, float v) {
        Vec3 c = sky(u, v);
        float glow = std::exp(-2.6f * std::hypot((u - camp.x) * 0.7f, v - camp.y - 0.05f));
        float lamp = 0; // tents glow from within
        for (Vec3 tent : tents) {
            float x = (u - tent.x) / tent.z, y = (v - tent.y) / tent.z;
            // Positions are in units of the tent's size. The box skips tents too far away to
            // matter: at its sides the glow is already below 0.03.
            if (std::fabs(x) < 1.05f && y > -0.05f && y < 1.2f)
                lamp += std::exp(-3.2f * (x * x + (y - 0.25f) * (y - 0.25f)));
        }
        // The lamp light is part of the colour blended through the far mask, so it shows on tents
        // and hill but does not spill into the sky.
        c = mix(c, rgb(0x1c100d) + rgb(0xff8030) * (0.04f * glow + 0.30f * lamp), far.read(u, v));
        c = mix(c, rgb(0x120b08), staff.read(u, v));
        c = mix(c, rgb(0x5a2c18), 0.45f * step(-0.25f, -0.70f, v + 0.2f * fbm({u * 1.6f, v * 3, 8}, 4)));

        // The cloth hangs from the cross-bar, blown to the left and torn below.
        float top = 0.765f + (u - pole.x + 0.30f) * 0.07f, down = top - v;
        // Moving the sample point right shifts the cloth left, by about 0.10 where down is 1. Both
        // terms vanish at down = 0, which keeps the top edge fixed to the bar.
        float blown = u + 0.10f * down * down + 0.020f * std::sin(down * 9 + 1) * down;
        float x = (blown - (pole.x - 0.125f)) / 0.56f, y = down / 1.02f; // x from -0.5 to 0.5, y from 0 to 1
        float tear = 0.80f + 0.16f * std::fabs(std::sin(x * 10.5f + 0.8f)) + 0.11f * noise({x * 9, 1, 2}) +
                     0.05f * noise({x * 33, 4, 2});
        // The noise is clamped so that fraying only cuts inwards, and the two sides read different
        // rows of it so that they do not mirror each other.
        float side = 0.5f - 0.02f * y - 0.015f * std::max(0.0f, noise({y * 16, x > 0 ? 3.0f : 8.0f, 2}));
        // The threshold falls from 0.62 at the bar to 0.32 at y = 1, so holes become more common
        // further down.
        bool holes = fbm({x * 7, y * 6, 3}, 3) > 0.62f - 0.30f * y;
        if (std::fabs(x) < side && y > 0 && y < tear && !holes) {
            // Fold and slope are the sine and cosine of one phase, so slope tells which way a fold
            // faces. Keep both phases equal, or the shading slides off the folds.
            float fold = std::sin(x * 17 + 2.2f * y + 1.6f * noise({x * 2, y * 2, 5})) * (0.35f + 0.65f * y);
            float slope = std::cos(x * 17 + 2.2f * y + 1.6f * noise({x * 2, y * 2, 5})) * (0.35f + 0.65f * y);
            float weave = 0.92f + 0.10f * noise({x * 210, y * 9, 1}) + 0.10f * noise({x * 9, y * 300, 2});
            Vec3 cloth = rgb(0x2c6264);
            // The distance counts the sides and the top but not the bottom, so the gold band does
            // not follow the torn edge.
            float hem = std::min(side - std::fabs(x), y);
            if (hem > 0.035f && hem < 0.060f)
                cloth = rgb(0xb9924c);
            // The factor 1.82 is the cloth's height over its width, 1.02 / 0.56, and keeps the
            // sign in proportion. The subtraction flips y, which grows downwards on the cloth but
            // upwards in the sign.
            if (banner_sign(x, (0.40f - y) * 1.82f) < 0)
                cloth = rgb(0xdcb468);
            float stain = 0.75f + 0.5f * fbm({x * 4, y * 4, 9}, 5);
            float light = 0.20f + 0.42f * clamp01(0.5f - 0.6f * slope) + 0.10f * fold;
            c = cloth * (weave * stain) * (rgb(0xffa060) * (light * 1.7f) + rgb(0x50608c) * 0.35f);
        }
        float cover = near.read(u, v);
        // The comparison point lies to the left, so edges facing the camp fire catch the light.
        float rim = clamp01(edge.read(u, v) - edge.read(u - 0.010f, v + 0.003f));
        Vec3 dark = rgb(0x0b0807) + rgb(0xff9048) * (rim * 0.42f * std::exp(-0.55f * (u - camp.x)));
        return mix(c, dark, cover);
    });
    // Each light sits midway between two neighbouring tents, from pair 1 and 2 up to pair 6 and 7.
    for (int i = 0; i < 6; ++i)
        add_beacon(canvas, (tents[i + 1].x + tents[i + 2].x) / 2, tents[i + 1].y - 0.035f, random.range(1.2f, 2.4f),
                   Vec3(1.2f, 0.55f, 0.18f) * 0.8f, 0);
    for (int i = 0; i < 150; ++i) { // embers carried up by the warm air
        // One value ties height, drift and brightness together: at rise 0 an ember is low on the
        // left with a factor of 1.1, at rise 1 it is high on the right with 0.1.
        float rise = random.next(), u = -1.0f + rise * 1.7f + random.range(-0.55f, 0.45f), v = -0.55f + 1.45f * rise;
        add_beacon(canvas, u, v, random.range(0.35f, 1.0f),
                   Vec3(1.3f, 0.5f, 0.14f) * (0.8f * random.next() * (1.1f - rise)), 0);
    }
    film.exposure = 0.78f;
    film.saturation = 0.9f;
    film.calm = 0.45f;
    film.calm_x = -0.15f;
}

// ------------------------------------------------------------ lake keep

void paint_lake_keep(Canvas& canvas, Film& film)
{
    constexpr float shore = -0.46f; // water line
    const Vec3 sun(-0.62f, -0.10f, 0);
    Ink ranges[4] = {{canvas.width, canvas.height},
                     {canvas.width, canvas.height},
                     {canvas.width, canvas.height},
                     {canvas.width, canvas.height}};
    for (int i = 0; i < 4; ++i)
        ranges[i].ground([&](float u) {
            float peaks = ridged({u * (0.9f + 0.35f * i) + i * 9.0f, i * 4.0f, 2}, 7, 0.48f);
            // Peaks shrink to 0.35 of their height near the sun and regain it 1.3 away, which
            // opens a valley for the light.
            float valley = 0.35f + 0.65f * step(0.1f, 1.3f, std::fabs(u - sun.x));
            return shore + 0.02f + (0.50f - 0.12f * i) * peaks * valley + 0.03f * (3 - i);
        });

    // The keep stands on a crag that runs out into the lake.
    Ink keep(canvas.width, canvas.height);
    auto crag = [](float u) {
        float rise = step(0.30f, 0.78f, u) * (0.25f + 0.05f * noise({u * 7, 3, 3})) + 0.10f * step(1.15f, 1.6f, u);
        return shore - 0.01f + rise + 0.035f * ridged({u * 9, 1, 1}, 4) * step(0.22f, 0.5f, u);
    };
    // The cut at 0.24 falls where the crag is still just below the water line, so the jump does
    // not show.
    keep.ground([&](float u) { return u < 0.24f ? -2.0f : crag(u); });
    // The value top is a height in the picture, not a height above the rock, while half is half
    // the width.
    struct Tower {
        float x, half, top;
        bool roof;
    };
    const Tower towers[] = {
        {0.70f, 0.034f, 0.03f, true},  {0.80f, 0.060f, -0.04f, false}, {0.88f, 0.030f, 0.26f, true},
        {0.97f, 0.085f, 0.08f, false}, {1.05f, 0.042f, 0.42f, true},   {1.13f, 0.070f, 0.02f, false},
        {1.22f, 0.032f, 0.19f, true},  {1.33f, 0.075f, -0.06f, false}, {1.42f, 0.036f, 0.08f, true}};
    std::vector<Vec3> windows;
    Random random(12);
    for (Tower const& tower : towers) {
        // The foot is sunk 0.08 into the crag so that uneven rock leaves no gap under the wall.
        float foot = crag(tower.x) - 0.08f;
        float left = tower.x - tower.half, right = tower.x + tower.half, top = tower.top, lip = 0.005f;
        auto block = [&](float x0, float x1, float low, float high) {
            keep.shape({{x0, high, 0}, {x1, high, 0}, {x1, low, 0}, {x0, low, 0}});
        };
        block(left, right, foot, top);
        block(left - lip, right + lip, top - 0.018f, top + 0.003f);
        // Battlements 0.010 wide repeat each 0.018, leaving gaps of 0.008.
        for (float x = left - lip; x < right; x += 0.018f)
            block(x, x + 0.010f, top, top + 0.014f);
        if (tower.roof) {
            float tip = top + tower.half * 3.6f;
            keep.shape({{tower.x, tip, 0}, {right + lip, top + 0.010f, 0}, {left - lip, top + 0.010f, 0}});
            keep.stroke({tower.x, tip - 0.01f, 0}, {tower.x, tip + 0.045f, 0}, 0.0015f, 0.0010f);
            keep.shape({{tower.x, tip + 0.043f, 0}, {tower.x + 0.036f, tip + 0.034f, 0}, {tower.x, tip + 0.026f, 0}});
        }
        for (int i = 0; i < 5; ++i)
            if (random.next() < 0.75f)
                windows.push_back({tower.x + random.range(-0.6f, 0.6f) * tower.half,
                                   mix(crag(tower.x) + 0.02f, tower.top - 0.035f, random.next()), 0});
    }
    Ink edge = keep;
    edge.soften(3);

    // Serves both the direct view and the reflection. A larger soft widens the lit windows: 0.002
    // takes the half width from 0.0024 to 0.0044.
    auto view = [&](float u, float v, float soft) {
        float clouds = fbm(warp({u * 0.9f, v * 3.6f, 5}, 0.7f, 4), 6), d = std::hypot(u - sun.x, (v - sun.y) * 1.2f);
        Vec3 c = mix(rgb(0x8a5a30), rgb(0x33262e), step(-0.30f, 0.42f, v + 0.10f * clouds));
        c = mix(c, rgb(0x0f0f1a), step(0.22f, 1.05f, v + 0.12f * clouds));
        c += rgb(0xffb060) * (0.46f * std::exp(-d * 3.4f) + 0.14f * std::exp(-d * 1.3f)) * (1 + 0.8f * clouds);
        c += rgb(0xe07a40) * (0.16f * step(0.05f, 0.45f, clouds) * std::exp(-d * 0.9f));
        for (int i = 0; i < 4; ++i) {
            // Each range fades into haze towards the water, by up to 0.60 for the farthest and
            // 0.30 for the nearest.
            float cover = ranges[i].read(u, v), low = step(0.25f, -0.02f, v - shore);
            Vec3 far = mix(rgb(0x6a4630), rgb(0x1a1416), (i + 0.6f) / 4.2f) +
                       rgb(0xffa050) * (0.13f * std::exp(-d * 2.2f) * (4 - i) / 4);
            c = mix(c, mix(far, rgb(0x7a5034) * 0.8f, low * (0.60f - 0.10f * i)), cover);
        }
        float stone = keep.read(u, v), rim = clamp01(edge.read(u, v) - edge.read(u - 0.007f, v - 0.001f));
        float wall = 0.75f + 0.6f * fbm({u * 40, v * 60, 2}, 4);
        c = mix(c, rgb(0x15100f) * wall + rgb(0xffa858) * (rim * 0.42f), stone);
        for (Vec3 w : windows) {
            float x = std::fabs(u - w.x), y = std::fabs(v - w.y);
            // At the border of this box the halo has faded to about exp(-22.5), so the cut cannot
            // be seen.
            if (x < 0.05f && y < 0.05f)
                c += rgb(0xffa040) * ((x < 0.0024f + soft && y < 0.0062f + soft * 2 ? 1.5f : 0) +
                                      0.10f * std::exp(-(x * x + y * y) * 9000));
        }
        return c;
    };
    canvas.paint(2, [&](float u, float v) {
        if (v > shore) {
            float mist = std::exp(-std::fabs(v - shore - 0.015f) * 26) * (0.55f + 0.6f * fbm({u * 2.2f, v * 12, 8}, 4));
            return mix(view(u, v, 0), rgb(0x8a5c3c) * 0.75f, 0.55f * clamp01(mist));
        }
        // Still water: the mirrored view, stretched by small waves.
        float depth = shore - v, near = depth / 0.54f;
        // Ripples are tight by the shore and broad close up: the sideways frequency falls from
        // about 50 to 9.
        float wave = fbm({u * (3 + 7 / (0.15f + near)), depth * (130 - 85 * near), 3}, 4);
        // Both added terms are zero or more, so the mirrored point does not drop below the shore
        // and the water does not reflect itself.
        Vec3 c = view(u + wave * 0.020f * (0.3f + near),
                      shore + depth * (1.05f + 0.3f * near) + std::fabs(wave) * (0.02f + 0.09f * near), 0.002f);
        // The glint forms a column under the sun that widens towards the viewer, and only where a
        // wave rises above 0.10.
        float glint = std::exp(-std::fabs(u - sun.x) * (5 - 2.4f * near)) * step(0.10f, 0.42f, wave);
        return mix(c * 0.62f, rgb(0x141018), 0.30f + 0.30f * near) + rgb(0xffb468) * (0.20f * glint);
    });
    film.exposure = 0.80f;
    film.saturation = 0.9f;
    film.calm = 0.45f;
    film.calm_x = -0.1f;
}
