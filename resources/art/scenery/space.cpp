// Backgrounds set in open space.
#include "resources/art/scenery/cloud.h"
#include "resources/art/scenery/scenes.h"

// Paints three views of space, with stars drawn beforehand on a canvas of their own and added to
// the picture later. The nebula and the twilight planet take their gas from a Cloud built on a
// density function, while the two planets are found by sphere along parallel rays. The painters
// use the ratio 1.6 between u and v, so the canvas must have that shape. The star weight passed to
// add_stars is 0.4 in the middle and rises to 1 at the edges, which leaves the centre calm.
static float stars_at_edge(float u, float v)
{
    return 0.4f + 0.6f * step(0.2f, 1.1f, std::sqrt(u * u * 0.5f + v * v));
}

// ------------------------------------------------------------ deep nebula

static float deep_gas(Vec3 p)
{
    // The gas lies in a wide ring, which keeps the middle of the picture dark.
    float angle = std::atan2(p.y * 1.35f, p.x);
    float radius = std::sqrt(p.x * p.x + p.y * p.y * 1.8f);
    float ring = 1.28f + 0.2f * std::sin(angle * 2 + 0.7f);
    // band is 1 on the ring, 0 at a distance of 0.62 from it and negative beyond. Leaving early at
    // -0.6 saves the noise calls far from the ring.
    float band = 1 - std::fabs(radius - ring) / 0.62f;
    if (band < -0.6f)
        return 0;
    Vec3 q = warp(p * 1.15f + Vec3(0, 0, 4), 0.85f, 3);
    float body = fbm(q * 1.25f, 6, 0.56f);
    float threads = ridged(q * 1.9f + Vec3(9, 2, 5), 5);
    // band shifts the threshold for the noise: on the ring 0.72 - 0.86 leaves only 0.14 to
    // overcome, but at band = 0 the noise must exceed 0.86.
    float d = body * 1.8f + threads * 0.5f + band * 0.72f - 0.86f;
    return d > 0 ? std::min(d * 2.1f, 2.6f) : 0;
}

void paint_deep_nebula(Canvas& canvas, Film& film)
{
    Cloud cloud(1.6f, 1.6f, 7.5f,
                {{{-1.02f, 0.52f, -0.25f}, rgb(0x58c4ff) * 0.50f},
                 {{1.32f, 0.34f, 0.3f}, rgb(0x3f7dff) * 0.48f},
                 {{0.58f, -0.86f, -0.2f}, rgb(0xff8f7a) * 0.10f},
                 {{-1.45f, -0.8f, 0.1f}, rgb(0x5a5cff) * 0.26f}},
                deep_gas);
    Canvas stars(canvas.width, canvas.height);
    // Both canvases must have the same size, as the loop below adds them pixel by pixel. That
    // happens after painting, so the gas does not dim these stars, whereas the backdrop is
    // multiplied by clear.
    add_stars(stars, 11, 14, 1.6f, stars_at_edge);
    canvas.paint(1, [&](float u, float v) {
        float clear;
        Vec3 gas = cloud.look(u, v, clear);
        return gas + mix(rgb(0x03060d), rgb(0x081629), clamp01(0.5f + v * 0.4f - u * 0.15f)) * clear;
    });
    for (size_t i = 0; i < canvas.pixels.size(); ++i)
        canvas.pixels[i] += stars.pixels[i];
    // The beacons stand at the x and y of the first three lights in the cloud. Move them together,
    // or the gas will glow around an empty spot.
    add_beacon(canvas, -1.02f, 0.52f, 3.2f, Vec3(0.75f, 0.92f, 1.2f), 1);
    add_beacon(canvas, 1.32f, 0.34f, 2.2f, Vec3(0.6f, 0.75f, 1.2f), 0.8f);
    add_beacon(canvas, 0.58f, -0.86f, 1.4f, Vec3(1.1f, 0.8f, 0.65f), 0.6f);
    film.exposure = 0.9f;
    film.calm = 0.5f;
}

// ------------------------------------------------------------ twilight planet

struct Hit {
    // The value -1 stands for a miss; callers test near > 0, which also rules out a sphere behind
    // the start.
    float near = -1, far = -1;
};

// Solves the quadratic for a ray whose way has unit length. From (0, 0, 10) along -z at a unit
// sphere in the origin, b is -10 and q is 1, so near = 9 and far = 11. A start inside the sphere
// gives a negative near and so counts as a miss for the callers.
static Hit sphere(Vec3 from, Vec3 way, Vec3 centre, float radius)
{
    Vec3 o = from - centre;
    float b = dot(o, way), q = b * b - dot(o, o) + radius * radius;
    if (q < 0)
        return {};
    q = std::sqrt(q);
    return {-b - q, -b + q};
}

static float twilight_gas(Vec3 p)
{
    // A slanted river of gas, thin where it passes behind the middle.
    float along = p.x * 0.80f + p.y * 0.60f, across = -p.x * 0.60f + p.y * 0.80f;
    float width = 0.30f + 0.34f * along * along;
    float band = 1 - std::fabs(across - 0.42f - 0.12f * std::sin(along * 2.4f)) / width;
    if (band < -0.8f)
        return 0;
    Vec3 q = warp(p * 1.3f + Vec3(7, 3, 1), 0.7f, 3);
    float d = fbm(q * 1.5f, 6, 0.56f) * 1.7f + ridged(q * 2.2f, 5) * 0.45f + band * 0.7f - 0.85f;
    return d > 0 ? std::min(d * 1.9f, 2.4f) : 0;
}

// A world seen from above its night side; the sun stands behind its upper left.
static Vec3 twilight_world(Vec3 at, Vec3 sun)
{
    Vec3 q = warp(at * 2.2f, 0.5f, 4);
    float land = fbm(q * 1.6f, 7), cracks = ridged(warp(at * 5.0f, 0.25f, 3), 5);
    Vec3 ground = mix(rgb(0x141a3a), rgb(0x4a4f86), step(-0.25f, 0.3f, land));
    // Adding the distance from the equator makes pale ground more likely near the poles.
    ground = mix(ground, rgb(0x9aa6d8), step(0.12f, 0.5f, land + 0.25f * std::fabs(at.y)));
    float day = dot(at, sun);
    float clouds = step(0.02f, 0.55f, fbm(warp(at * 3.6f + Vec3(4, 1, 9), 0.45f, 5) * Vec3(1, 2.0f, 1), 7));
    Vec3 lit = mix(ground * (0.75f + 0.5f * cracks), Vec3(0.62f, 0.68f, 0.9f), clouds * 0.75f);
    // Daylight plus a thin reddish band, centred just on the day side of the line where day is 0.
    Vec3 light = Vec3(0.85f, 0.88f, 1.1f) * step(-0.02f, 0.75f, day) +
                 rgb(0xff8a6a) * (0.07f * std::exp(-std::pow((day - 0.02f) / 0.05f, 2.0f)));
    // Lights of towns on the night side.
    float towns = step(0.30f, 0.05f, cells(at * 95)) * step(0.08f, 0.40f, fbm(at * 9, 4) + 0.3f * land) *
                  step(0.04f, -0.14f, day);
    return lit * light + rgb(0xffc88a) * (towns * 0.9f * (1 - clouds)) + ground * rgb(0x1a2440) * 0.5f;
}

void paint_twilight_planet(Canvas& canvas, Film& film)
{
    Cloud cloud(1.6f, 1.5f, 7,
                {{{-1.25f, 0.85f, 0.2f}, rgb(0x9a74ff) * 0.30f},
                 {{0.95f, 0.92f, -0.1f}, rgb(0x4f9fe8) * 0.24f},
                 {{-1.5f, -0.35f, -0.2f}, rgb(0xe87fb0) * 0.12f}},
                twilight_gas);
    Canvas stars(canvas.width, canvas.height);
    add_stars(stars, 23, 16, 1.6f, stars_at_edge);

    const Vec3 centre(0.95f, -1.32f, 0), sun = normalize({-0.56f, 0.62f, -0.56f});
    float const radius = 1.28f, air = 0.05f;
    canvas.paint(2, [&](float u, float v) {
        // Parallel rays from z = 10 make u and v equal to x and y of the scene, so spheres keep
        // their round outline wherever they stand.
        Vec3 from(u, v, 10), way(0, 0, -1);
        Hit ground = sphere(from, way, centre, radius), sky = sphere(from, way, centre, radius + air * 2.2f);
        Vec3 colour;
        float seen = 1;
        if (ground.near > 0) {
            Vec3 n = normalize(from + way * ground.near - centre);
            colour = twilight_world(n, sun);
            seen = 0;
        } else {
            float clear;
            colour = cloud.look(u, v, clear);
            colour += mix(rgb(0x05040e), rgb(0x0b1028), clamp01(0.5f + v * 0.5f)) * clear;
            // Converts u and v to the star pixel at the same place; the min keeps a point on the
            // right or lower border inside the canvas.
            size_t x = std::min(int((u / 1.6f + 1) * 0.5f * canvas.width), canvas.width - 1);
            size_t y = std::min(int((1 - v) * 0.5f * canvas.height), canvas.height - 1);
            colour += stars.pixels[y * canvas.width + x];
        }
        if (sky.near > 0) { // glowing air along the limb
            // The path through the air ends at the ground, or at the far side of the shell where
            // the ray misses the planet. Ten slices sum up its light and thickness.
            float end = ground.near > 0 ? ground.near : sky.far, dz = (end - sky.near) / 10;
            Vec3 glow;
            float thick = 0;
            for (int i = 0; i < 10; ++i) {
                Vec3 p = from + way * (sky.near + dz * (i + 0.5f)) - centre;
                // Density falls by exp(-2.1) for each 0.05 of height, so little is left at the
                // outer shell, 0.11 above the ground.
                float height = (length(p) - radius) / air, density = std::exp(-std::max(height, 0.0f) * 2.1f) * dz;
                float day = dot(normalize(p), sun);
                glow +=
                    mix(rgb(0x7a4a6a), rgb(0x4a9cf0), step(-0.10f, 0.2f, day)) * (density * step(-0.25f, 0.45f, day));
                thick += density;
            }
            colour = colour * std::exp(-thick * (seen > 0 ? 2.5f : 0.6f)) + glow * 2.3f;
        }
        return colour;
    });
    film.exposure = 0.9f;
    film.calm = 0.45f;
    film.calm_y = 0.1f;
}

// ------------------------------------------------------------ ringed giant

static float ring_matter(float r)
{ // how dense the rings are at a distance from the planet's centre
    if (r < 1.32f || r > 2.45f)
        return 0;
    float fine = 0.62f + 0.5f * fbm({r * 34, 1, 5}, 5, 0.65f) + 0.25f * noise({r * 7, 2, 5});
    // One gap around 1.98 is quite empty; the finer one at 1.56 keeps 35 % of the matter.
    float gap = step(0.0f, 0.022f, std::fabs(r - 1.98f) - 0.028f) *
                (0.35f + 0.65f * step(0.0f, 0.01f, std::fabs(r - 1.56f) - 0.008f));
    return clamp01(fine) * gap * step(1.32f, 1.42f, r) * step(2.45f, 2.38f, r);
}

void paint_ringed_giant(Canvas& canvas, Film& film)
{
    const Vec3 centre(-0.98f, 0.22f, 0), sun = normalize({0.72f, 0.34f, 0.34f});
    float const radius = 0.62f;
    const Vec3 axis = normalize({0.30f, 0.90f, 0.28f}); // of the planet and its rings
    Canvas stars(canvas.width, canvas.height);
    add_stars(stars, 51, 13, 1.3f, stars_at_edge);

    auto giant = [&](Vec3 n) {
        float lat = dot(n, axis);
        Vec3 flat = n - axis * lat;
        // The latitude enters stretched five times, which draws the swirls out along the bands.
        float curl = 0.5f * fbm(warp(flat * 1.5f + axis * (lat * 5), 0.9f, 4), 6);
        float band = fbm({1, lat * 6.5f + curl * 0.75f, 2}, 4, 0.7f) + 0.35f * curl;
        Vec3 c = mix(rgb(0x2c4a2c), rgb(0xb8b878), step(-0.35f, 0.40f, band));
        c = mix(c, rgb(0x8a6a34), step(0.06f, 0.40f, noise({3, lat * 4.0f + curl * 0.3f, 7})) * 0.7f);
        float eye = std::hypot((n.x - 0.42f) * 3.6f, (lat + 0.10f) * 9); // one long-lived storm
        return mix(c, rgb(0xe0b060) * (0.8f + 0.6f * curl), 0.8f * step(1.0f, 0.5f, eye + 0.5f * curl));
    };
    canvas.paint(2, [&](float u, float v) {
        Vec3 from(u, v, 10), way(0, 0, -1);
        size_t sx = std::min(int((u / 1.6f + 1) * 0.5f * canvas.width), canvas.width - 1);
        size_t sy = std::min(int((1 - v) * 0.5f * canvas.height), canvas.height - 1);
        float dust = fbm(warp({u * 0.8f, v * 1.1f, 4}, 1.0f, 4), 6), lane = std::fabs(v + 0.5f * u + 0.35f);
        Vec3 c = stars.pixels[sy * canvas.width + sx] + rgb(0x04090a);
        c += mix(rgb(0x1c5a40), rgb(0x8a6420), clamp01(0.5f + u * 0.4f)) *
             (0.30f * std::max(0.0f, 0.35f + dust) * std::exp(-lane * 2.6f));

        Hit ball = sphere(from, way, centre, radius);
        // Lies behind everything in the scene, so where the planet is missed the depth test lets
        // the rings through.
        float ball_z = -99;
        if (ball.near > 0) {
            Vec3 p = from + way * ball.near, n = (p - centre) * (1 / radius);
            ball_z = p.z;
            float day = dot(n, sun);
            // The rings cast their shadow on the clouds.
            float up = dot(p - centre, axis), slant = dot(sun, axis), shade = 1;
            // A step s towards the sun changes the height over the ring plane by s * slant, so the
            // plane is crossed ahead only if up and slant differ in sign. The crossing lies at s =
            // -up / slant. The test also keeps a zero slant out of the division.
            if (up * slant < 0)
                shade = 1 - 0.85f * ring_matter(length(p - centre - sun * (up / slant)) / radius);
            c = giant(n) * (Vec3(0.78f, 0.76f, 0.62f) * (step(-0.05f, 0.95f, day) * shade) + rgb(0x1a3a30) * 0.10f);
            c += rgb(0xa8e8a0) * (0.30f * std::pow(1 - clamp01(n.z), 3.5f) * step(-0.1f, 0.6f, day));
        } else {
            float off = std::hypot(u - centre.x, v - centre.y) - radius;
            float day = dot(normalize(Vec3(u, v, 0) - centre), sun);
            c += rgb(0x8adca0) * (0.22f * std::exp(-off * 55) * step(-0.1f, 0.7f, day));
        }
        // Meets the ray with the plane through the centre at right angles to axis. The axis must
        // keep some tilt in z, or the rings are seen edge-on and the divisor is 0.
        float reach = dot(centre - from, axis) / dot(way, axis);
        Vec3 p = from + way * reach, q = p - centre;
        float matter = ring_matter(length(q) / radius);
        // The viewer is at +z, so a larger z means the grain is in front of the planet.
        if (matter > 0 && p.z > ball_z) {
            Hit behind = sphere(p, sun, centre, radius); // is the planet between this grain and the sun?
            float lit = behind.near > 0 ? 0.03f : 1;
            float tone = noise({length(q) / radius * 5, 3, 3});
            Vec3 ice = mix(rgb(0x9a9468), rgb(0xd8c890), clamp01(0.5f + tone));
            c = mix(c, ice * (0.62f * lit), matter * 0.86f);
        }
        // The third number of each moon is its radius, not a depth. Both are drawn last and cover
        // planet and rings.
        for (Vec3 moon : {Vec3(0.93f, -0.56f, 0.072f), Vec3(1.28f, 0.66f, 0.026f)}) {
            float x = (u - moon.x) / moon.z, y = (v - moon.y) / moon.z, r2 = x * x + y * y;
            if (r2 > 1)
                continue;
            Vec3 n(x, y, std::sqrt(1 - r2));
            float crater = step(0.34f, 0.20f, cells(n * 3.1f + moon * 9));
            Vec3 ground = rgb(0xa09878) * (0.85f + 0.8f * fbm(n * 2.4f + moon * 20, 6) - 0.35f * crater);
            c = mix(c, ground * clamp01(dot(n, normalize({-0.1f, 0.5f, 0.25f}))), step(1, 0.94f, r2));
        }
        return c;
    });
    film.exposure = 0.85f;
    film.calm = 0.40f;
    film.calm_x = 0.2f;
}
