// Backgrounds built from solid shapes, each described by its signed distance.
#include "resources/art/scenery/scenes.h"

namespace {

// Renders three scenes from shape functions that return a signed distance, negative inside. march
// steps a ray by that distance until it touches a surface, facing derives the normal, and shadow
// and hollow sample the same kind of function for light and dark corners. Each painter passes its
// own functions to these helpers and then adds colour, light and haze. blend_min is the seam used
// to join shapes: its rounding acts only where the two distances differ by less than k, which must
// not be 0.
float blend_min(float a, float b, float k)
{ // a minimum with a rounded seam
    float h = std::max(k - std::fabs(a - b), 0.0f) / k;
    return std::min(a, b) - h * h * k * 0.25f;
}

// Returns the distance to the surface, or -1 past reach or after 260 steps. A safety below 1
// shortens the strides, because noise and bending make the shapes' distances inexact and a full
// stride could pass through a thin part. Lower it if holes appear in a surface.
template <class Shape>
float march(Vec3 from, Vec3 way, float reach, float safety, Shape shape)
{
    float t = 0.02f;
    for (int i = 0; i < 260 && t < reach; ++i) {
        float d = shape(from + way * t);
        if (d < 0.0005f * t + 0.0003f)
            return t;
        t += d * safety;
    }
    return -1;
}

// Four samples at the corners of a tetrahedron replace the usual six. The four offsets add up to
// zero, so the value at p cancels and what remains points along the gradient.
template <class Shape>
Vec3 facing(Vec3 p, float e, Shape shape)
{
    const Vec3 a(1, -1, -1), b(-1, -1, 1), c(-1, 1, -1), d(1, 1, 1);
    return normalize(a * shape(p + a * e) + b * shape(p + b * e) + c * shape(p + c * e) + d * shape(p + d * e));
}

template <class Shape>
float shadow(Vec3 from, Vec3 way, float reach, float softness, Shape shape)
{
    float light = 1, t = 0.04f;
    for (int i = 0; i < 90 && t < reach; ++i) {
        // d may be slightly negative without ending the loop; light then lies between 0 and 0.5.
        float d = shape(from + way * t);
        light = std::min(light, 0.5f + 0.5f * d * softness / t); // half lit where the ray just grazes
        if (light <= 0)
            return 0;
        // The upper limit of 0.35 keeps the ray from stepping over slim parts, and the lower one
        // keeps it moving along a surface.
        t += std::clamp(d * 0.8f, 0.008f, 0.35f);
    }
    // Maps 0.5 to 0 and 1 to 1. With softness 9, a clearance of 0.05 at t = 0.9 gives 0.75 in the
    // loop and 0.5 here.
    light = light * 2 - 1;
    return clamp01(light);
}

template <class Shape>
float hollow(Vec3 p, Vec3 n, float size, Shape shape)
{ // 1 in the open, 0 in deep corners
    float covered = 0, weight = 1;
    for (int i = 1; i <= 5; ++i, weight *= 0.62f) {
        // Over open, flat ground the distance at height h is h itself and nothing is added. Nearby
        // stone makes it smaller, and the shortfall counts, less so further out. Were it 0 at the
        // five points, covered would come to about 1.02 * size and the result to 0.
        float h = size * i / 5;
        covered += (h - shape(p + n * h)) * weight;
    }
    return clamp01(1 - covered / size);
}

// Returns the light that thin air around a lamp scatters towards the eye, over the first t of a ray.
float lamp_haze(Vec3 from, Vec3 way, float t, Vec3 lamp)
{
    Vec3 q = from - lamp;
    // h is the distance at which the ray's line passes the lamp, held at 0.01 or more so that a
    // ray through the lamp does not divide by zero. The nearest point lies at t = -b.
    float b = dot(way, q), h = std::sqrt(std::max(dot(q, q) - b * b, 1e-4f));
    // The exact integral of 1 / distance squared from 0 to t, so no steps along the ray are
    // needed.
    return (std::atan((t + b) / h) - std::atan(b / h)) / h;
}

} // namespace

// ------------------------------------------------------------ swarm horizon

struct Horn {
    // The lean is the sideways shift of the tip as a share of the height, and it grows with the
    // square of the height. The first horn, 3.9 tall with lean_x = 0.50, is shifted by 1.95 at its
    // tip and by a quarter of that halfway up.
    float x, z, height, girth, lean_x, lean_z;
};

static const Horn horns[] = {
    {-2.95f, 1.9f, 3.9f, 0.40f, 0.50f, 0.10f}, {-2.05f, 2.9f, 1.5f, 0.16f, 0.55f, 0.0f},
    {-4.3f, 4.9f, 6.0f, 0.55f, 0.42f, -0.05f}, {-3.0f, 6.6f, 3.0f, 0.27f, 0.30f, 0.05f},
    {-7.6f, 9.0f, 8.6f, 0.80f, 0.36f, 0.0f},   {3.3f, 2.5f, 4.7f, 0.44f, -0.52f, 0.08f},
    {2.45f, 3.4f, 1.8f, 0.18f, -0.5f, 0.0f},   {5.2f, 6.3f, 6.9f, 0.62f, -0.40f, 0.0f},
    {3.4f, 8.8f, 3.4f, 0.30f, -0.30f, 0.05f},  {9.0f, 11.0f, 9.2f, 0.90f, -0.36f, 0.0f},
    {-4.0f, 13.5f, 5.0f, 0.46f, 0.25f, 0.0f},  {-1.6f, 18.0f, 3.6f, 0.40f, 0.22f, 0.0f},
    {5.6f, 16.5f, 6.2f, 0.62f, -0.28f, 0.0f},
};

static const Vec3 pods[] = {
    {-1.42f, -0.02f, 1.55f}, {-1.16f, -0.07f, 1.85f}, {-1.62f, -0.06f, 2.0f}, {1.72f, -0.03f, 1.9f},
    {2.02f, -0.06f, 1.65f},  {1.48f, -0.09f, 2.3f},   {-2.3f, -0.04f, 4.6f},  {2.5f, -0.04f, 5.0f},
    {-2.0f, -0.06f, 5.0f},   {-4.1f, 0.0f, 7.0f},     {3.4f, 0.0f, 8.2f},
};

static float hive_pods(Vec3 p)
{
    float d = 9;
    for (Vec3 pod : pods) {
        Vec3 q = p - pod + Vec3(0, 0.03f, 0);
        // The size, from 0.10 up to 0.16, is drawn from the pod's own z, so it is the same for
        // each ray. Scaling y by 0.70 makes the pod taller than it is wide.
        float size = 0.10f + 0.06f * unit(hash(int(pod.z * 100))), r = length(q * Vec3(1, 0.70f, 1));
        // Far from a pod a cheap estimate will do; it takes off 0.1 more than the radius, so it
        // stays short of the real surface.
        if (r > size + 0.3f) {
            d = std::min(d, r - size - 0.1f);
            continue;
        }
        // atan2 jumps from pi to -pi behind the pod. Times 2.5 the jump is 5 pi, which merely
        // flips the sign of the cosine, and fabs removes that; the result is five closed seams.
        float seams = std::cos(std::atan2(q.z, q.x) * 2.5f + q.y * 16); // a closed bud of narrow leaves
        d = std::min(d, (r - size * (1 - 0.10f * std::pow(std::fabs(seams), 6.0f))) * 0.8f);
    }
    return d;
}

static float hive_shape(Vec3 p)
{
    float ground = p.y + 0.12f - 0.22f * noise({p.x * 0.5f, 1, p.z * 0.5f});
    // The cracks and ridges are worked out close to the ground only, since they cost several noise
    // calls.
    if (ground < 0.6f) {
        float gap, near = cells({p.x * 1.5f + 0.3f * noise(p * 2), 0.5f, p.z * 1.5f}, &gap);
        ground -= 0.07f * step(0.25f, 0.0f, gap - near) - 0.10f * step(0.1f, 0.5f, near) +
                  0.035f * ridged({p.x * 1.7f, 3, p.z * 1.7f}, 2);
    }
    float d = ground;
    for (Horn const& horn : horns) {
        // t is the share of the horn's height, held at 0 below the ground and at 1 above the tip.
        float t = clamp01(p.y / horn.height), bow = t * t * horn.height;
        float x = p.x - horn.x - horn.lean_x * bow, z = p.z - horn.z - horn.lean_z * bow;
        float away = std::sqrt(x * x + z * z);
        // The cheap distance to a cylinder of three times the girth is enough here. The real horn
        // stays inside it: foot flare and plates widen it to at most about 1.7 times the girth.
        if (away > horn.girth * 3 + 1) {
            d = std::min(d, away - horn.girth * 3);
            continue;
        }
        // The first term tapers to a point and the second flares the foot: 1.55 times the girth at
        // t = 0, about 1.07 at t = 0.1.
        float girth = horn.girth * (std::pow(1 - t, 0.75f) + 0.55f * std::exp(-t * 13));
        // Overlapping plates, tilted along the bend and cut by grooves.
        float turn = std::atan2(z, x), side = std::cos(turn) * (horn.lean_x > 0 ? 1 : -1);
        // Counts plates up the horn, with more on taller ones, and the side term tilts them. side
        // changes sign with lean_x, so horns that lean left and right mirror each other.
        float plate = std::pow(t, 0.8f) * 9 * std::sqrt(horn.height) + side * 0.9f;
        plate -= std::floor(plate);
        // Each plate swells slowly up to 85 % of its length and then drops back. The grooves use a
        // whole multiple of turn, so they meet without a seam.
        girth *= 0.94f + 0.10f * step(0, 0.85f, plate) * step(1, 0.85f, plate) + 0.055f * std::sin(turn * 6 + t * 7);
        float body = (away - girth) * 0.72f;
        if (p.y > horn.height)
            body = std::max(body, p.y - horn.height);
        d = blend_min(d, body, 0.34f);
    }
    return d;
}

void paint_swarm_horizon(Canvas& canvas, Film& film)
{
    const Vec3 eye(0.1f, 0.62f, -1.6f), sun = normalize({0.20f, 0.13f, 1});
    auto air = [&](Vec3 way) {
        float up = std::max(way.y, 0.0f), near_sun = std::max(dot(way, sun), 0.0f);
        float banks = fbm(warp({way.x * 2.2f, way.y * 7, 4}, 0.5f, 3), 5);
        Vec3 c = mix(rgb(0x57492a), rgb(0x22332e), step(0, 0.24f, up + 0.16f * banks));
        c = mix(c, rgb(0x0a1210), step(0.14f, 0.75f, up + 0.16f * banks));
        return c + rgb(0xffb44c) *
                       ((0.30f * std::pow(near_sun, 60.0f) + 0.10f * std::pow(near_sun, 7.0f)) * (1 + 1.1f * banks));
    };
    canvas.paint(2, [&](float u, float v) {
        // Adding 0.20 to v tips the view upwards; the horizon lies at v = -0.20.
        Vec3 way = normalize({u, v + 0.20f, 1.35f});
        auto all = [](Vec3 p) { return std::min(hive_shape(p), hive_pods(p)); };
        float t = march(eye, way, 34, 0.8f, all);
        if (t < 0)
            return air(way);
        Vec3 p = eye + way * t;
        Vec3 n = facing(p, 0.0012f * t + 0.0008f, all);
        // Repeats the comparison made by all, to learn which shape the ray has hit.
        bool pod = hive_pods(p) < hive_shape(p);
        float veins = ridged(p * 5, 3), open = hollow(p, n, 0.5f, all);
        Vec3 skin = mix(rgb(0x1e2622), rgb(0x6a6048), clamp01(0.35f + 0.5f * fbm(p * 3, 4) + 0.10f * p.y));
        skin = mix(skin, rgb(0x3a4a34), step(0.55f, 0.85f, veins) * 0.6f);
        // Shadows are cast by ground and horns alone, as the pods are not part of hive_shape.
        float lit = clamp01(dot(n, sun)) * shadow(p + n * 0.02f, sun, 8, 9, hive_shape);
        float rim = std::pow(1 - clamp01(-dot(n, way)), 3.5f);
        float gloss = std::pow(clamp01(dot(reflect(way, n), sun)), 26.0f);
        Vec3 c =
            skin * (rgb(0xffb050) * (lit * 1.6f) + rgb(0x6fb0a8) * (0.95f * open * (0.55f + 0.45f * n.y)) +
                    rgb(0x7fd0c8) * (0.60f * open * clamp01(dot(n, normalize({n.x > 0 ? 0.2f : -0.2f, 0.3f, -1}))) *
                                     clamp01(dot(n, normalize({-0.8f, 0.5f, -0.4f}))))) +
            rgb(0xffc070) * (gloss * 0.5f * open) + rgb(0xb98a4a) * (rim * 0.20f * open);
        for (Vec3 lamp : pods) { // the pods shine on whatever stands near them
            Vec3 to = lamp + Vec3(0, 0.12f, 0) - p;
            float r2 = dot(to, to);
            // Pods further than about 1.7 away are skipped, where their light is already weak.
            if (r2 < 3)
                c += skin * rgb(0x9ff04a) * (0.055f * clamp01(dot(n, normalize(to)) + 0.2f) / (0.03f + r2));
        }
        if (pod) {
            float core = std::pow(clamp01(-dot(n, way)), 1.7f), skin_dark = step(0.30f, 0.70f, veins);
            c = mix(rgb(0x24380e), rgb(0xc4f06a), core * (1 - 0.75f * skin_dark)) * (0.10f + 0.75f * core) + c * 0.5f;
        }
        float haze = 1 - std::exp(-std::pow(t / 13.0f, 1.5f) - 0.025f * t * std::exp(-std::max(p.y, 0.0f) * 2));
        // Uses the colour of the air just above the horizon even for rays that point down, so far
        // ground fades into the sky.
        return mix(c, air({way.x, std::max(way.y, 0.02f), way.z}) * 0.92f, clamp01(haze));
    });
    film.exposure = 0.95f;
    film.saturation = 0.95f;
    film.calm = 0.42f;
}

// ------------------------------------------------------------ torch hall

constexpr float bay_length = 2.6f; // distance between two columns
constexpr float aisle = 2.1f;      // columns stand this far from the middle

static float pointed(float x, float y, float half, float spring)
{
    // The signed distance to an opening with a pointed top, negative inside.
    if (y < spring)
        return std::fabs(x) - half;
    // Each side is an arc whose centre lies 0.55 * half beyond the middle, with radius 1.55 *
    // half. At y = spring it meets the straight side exactly, and the tip stands about 1.45 * half
    // higher.
    return std::hypot(std::fabs(x) + half * 0.55f, y - spring) - half * 1.55f;
}

static float hall_stone(Vec3 p)
{
    // Folding x and repeating z lets one column stand for both rows along the whole hall. Both
    // folds are mirror-symmetric at their borders, so the distance has no jump there.
    float x = std::fabs(p.x), z = p.z - bay_length * std::round(p.z / bay_length); // column at z = 0
    float mid = std::fabs(z) - bay_length / 2;                                     // opening at mid = 0
    float vault = -pointed(p.x, p.y, 2.35f, 2.9f);
    float rib = std::min(std::fabs(z) - 0.10f, 0.06f);
    // Thickens the vault near the planes of the columns, where rib is negative, to form arches.
    vault -= 0.13f * step(0.03f, -0.03f, rib);
    float opening = pointed(mid, p.y, bay_length / 2 - 0.32f, 1.75f);
    // A slab 0.4 thick, from which the pointed opening is cut by taking the maximum with its
    // negative.
    float wall = std::max(std::fabs(x - aisle - 0.12f) - 0.20f, -opening);
    // Keeps a band from 0 to 0.10 around the edge of the opening, in a slab shifted 0.10 towards
    // the middle so that the frame stands out from the wall.
    float trim = std::max(std::fabs(x - aisle - 0.02f) - 0.20f, std::fabs(opening - 0.05f) - 0.05f);
    float back = 4.4f - x;

    float cx = x - aisle + 0.10f, around = std::hypot(cx, z);
    float shaft = std::min(around - 0.20f, std::hypot(cx + 0.10f, std::fabs(z) - 0.20f) - 0.075f);
    float foot = std::max(std::max(std::fabs(cx), std::fabs(z)) - 0.36f + 0.10f * step(0.10f, 0.30f, p.y), p.y - 0.34f);
    float head = std::max(around - 0.30f - 0.14f * step(1.52f, 1.80f, p.y), std::fabs(p.y - 1.66f) - 0.12f);
    // The shaft ends at 1.75, inside the head; 9 just takes it out of the minimum above that.
    float column = std::min({p.y < 1.75f ? shaft : 9.0f, foot, head});

    return std::min({p.y, vault, wall, trim, back, column, 16.5f - p.z});
}

static float hall_shape(Vec3 p)
{ // the hall with its torch holders, which cast no shadow
    float x = std::fabs(p.x) - aisle, z = p.z - bay_length * std::round(p.z / bay_length);
    // The cup sits 0.46 inside the column line, at the x that torch_place uses, with the flame's
    // centre 0.14 above its middle. Change these places together.
    float cup = std::max(std::hypot(x + 0.46f, z) - 0.035f - 0.25f * std::max(p.y - 1.16f, 0.0f),
                         std::fabs(p.y - 1.18f) - 0.07f);
    float arm =
        std::max(std::hypot(z, p.y - 1.13f - 0.3f * (x + 0.46f) * (x + 0.46f)) - 0.018f, std::fabs(x + 0.36f) - 0.13f);
    return std::min({hall_stone(p), cup, arm});
}

// side is -1 or 1 for the left or right row, and bay counts columns from z = 0.
static Vec3 torch_place(int bay, int side)
{
    return {side * (aisle - 0.46f), 1.32f, bay * bay_length};
}

void paint_torch_hall(Canvas& canvas, Film& film)
{
    const Vec3 eye(-0.28f, 0.98f, -1.75f);
    const Vec3 fire(1.0f, 0.46f, 0.16f);
    canvas.paint(2, [&](float u, float v) {
        Vec3 way = normalize({u + 0.10f, v + 0.22f, 1.12f});
        float t = march(eye, way, 30, 0.85f, hall_shape);
        // A miss is shaded as a point at 30, which keeps t usable for haze and flames.
        if (t < 0)
            t = 30;
        Vec3 p = eye + way * t, n = facing(p, 0.0015f + 0.0006f * t, hall_shape), c;

        // Stone: blocks on walls, flags on the floor, each of its own shade.
        bool floor = n.y > 0.8f && p.y < 0.05f;
        float along = floor ? p.x * 1.6f : p.y * 3.1f, row = std::floor(along);
        // Shifts every second row by half a block. The last bit of row also alternates correctly
        // for negative rows.
        float across = (std::fabs(n.x) > 0.6f || floor ? p.z : p.x) * (floor ? 1.3f : 1.55f) + 0.5f * (int(row) & 1);
        // The third number separates floor, left side and right side, so they do not repeat the
        // same pattern of shades.
        float block = unit(hash(int(row), int(std::floor(across)), floor ? 1 : 2 + (p.x > 0)));
        // Dividing by the scales turns the distances back into scene units, which gives joints of
        // similar width on floor and walls.
        float edge = std::min(std::min(along - row, 1 - along + row) / (floor ? 1.6f : 3.1f),
                              std::min(across - std::floor(across), 1 - across + std::floor(across)) / 1.5f);
        float joint = step(0.022f, 0.006f, edge), rough = fbm(p * 9, 5);
        Vec3 stone =
            mix(rgb(0x4a4038), rgb(0x7d7060), clamp01(0.25f + 0.5f * block + 0.6f * rough)) * (1 - 0.6f * joint);
        Vec3 bump(noise(p * 31), noise(p * 31 + Vec3(9)), noise(p * 31 + Vec3(23)));
        n = normalize(n + bump * 0.10f + Vec3(fbm(p * 7 + Vec3(5), 3), 0, fbm(p * 7, 3)) * 0.14f);

        float open = 0.25f + 0.75f * hollow(p, n, 0.45f, hall_shape);
        c = stone * (rgb(0x4a6088) * 0.16f + rgb(0x8a5a36) * 0.12f) * open;
        int bay = int(std::round(p.z / bay_length));
        // Light is gathered from torches up to two bays away, and the test below drops bays
        // outside 0 to 5, where no flame is drawn.
        for (int b = bay - 2; b <= bay + 2; ++b)
            for (int side : {-1, 1}) {
                if (b < 0 || b > 5)
                    continue;
                Vec3 to = torch_place(b, side) - p;
                float r2 = dot(to, to);
                Vec3 l = normalize(to);
                float facing_light = clamp01(dot(n, l));
                float shine = floor ? 0.9f * std::pow(clamp01(dot(reflect(way, n), l)), 36.0f) : 0;
                // Leaves before the costly shadow march if the torch adds next to nothing or is
                // more than about 5.5 away.
                if (facing_light + shine < 0.003f || r2 > 30)
                    continue;
                // Stops 0.05 short of the flame and tests hall_stone, since in hall_shape the cup
                // under the flame would block its own light.
                float seen = shadow(p + n * 0.02f, l, std::sqrt(r2) - 0.05f, 9, hall_stone);
                c += (stone * facing_light + Vec3(0.10f * shine)) * fire * (1.5f * seen / (0.25f + r2)) * open;
            }
        // A tall window closes the far end and lets the moon in.
        if (p.z > 16.3f) {
            // The window is painted onto the end wall at z = 16.5, not cut into it; bars and rails
            // are stripes left in the colour of the stone.
            float glass = pointed(p.x, p.y - 0.3f, 0.85f, 2.0f);
            float bars = std::min(std::fabs(p.x), std::fabs(std::fabs(p.x) - 0.42f)) - 0.035f;
            float rails = std::fabs(p.y - 0.62f * std::round(p.y / 0.62f)) - 0.022f;
            if (glass < 0 && bars > 0 && rails > 0 && p.y > 1.1f)
                c = rgb(0x9cc4f0) * (0.42f + 0.25f * fbm({p.x * 2, p.y * 2, 1}, 4));
        }
        // Smoke and dust scatter the light of the torches and the window.
        c = mix(c, rgb(0x1a1c24) * 0.5f, 1 - std::exp(-t * 0.035f));
        for (int b = 0; b <= 5; ++b)
            for (int side : {-1, 1}) {
                Vec3 lamp = torch_place(b, side);
                c += fire * (0.0030f * lamp_haze(eye, way, t, lamp));
                // The flame itself: two tongues of light that always face the viewer.
                Vec3 to = lamp - eye;
                float reach = dot(to, way);
                // Hides a flame behind stone but allows 0.4 of slack, so stone just in front of
                // its centre does not cut it off.
                if (reach < 0 || reach > t + 0.4f)
                    continue;
                Vec3 miss = eye + way * reach - lamp;
                // h runs from 0, at 0.07 below the lamp, to 1, at 0.33 above it; x is the sideways
                // offset as seen by the viewer.
                float h = (miss.y + 0.07f) / 0.40f, x = dot(miss, normalize(cross({0, 1, 0}, way)));
                for (float tongue : {0.0f, 1.0f}) {
                    // The second tongue runs through its height 1.55 times as fast, so its tip is
                    // at h = 0.65.
                    float high = h * (1 + 0.55f * tongue);
                    if (high < 0 || high > 1)
                        continue;
                    float bend = 0.055f * high * noise({high * 2.6f, b * 3.0f + side, tongue * 5});
                    // half is the flame's half width: 0 at both ends and widest, about 0.037, near
                    // high = 0.29.
                    float off = std::fabs(x - bend - 0.022f * tongue * high),
                          half = 0.105f * std::sqrt(high) * std::pow(1 - high, 1.25f);
                    float core = step(half * 0.75f, 0, off) * (1 - high * 0.8f);
                    c += mix(rgb(0xff5a10) * 0.9f, rgb(0xffdc90) * 2.2f, core) * step(half, half * 0.35f, off);
                }
            }
        return c;
    });
    film.exposure = 1.15f;
    film.calm = 0.35f;
    film.calm_y = -0.05f;
}

// ------------------------------------------------------------ amber drift

struct Rock {
    Vec3 at;
    float size;
};

static std::vector<Rock> scatter_rocks()
{
    std::vector<Rock> rocks = {
        {{-2.75f, -1.35f, 3.3f}, 0.95f}, {{3.3f, -1.75f, 4.0f}, 1.05f}, {{-3.6f, 2.5f, 5.2f}, 0.85f}};
    Random random(31);
    // Draws rocks until there are 60, counting the three placed by hand, and drops those that
    // would come within 0.15 of another.
    while (rocks.size() < 60) {
        float z = random.range(1.5f, 15), side = random.next() < 0.5f ? -1 : 1;
        // Keeps u at least 0.42 from the middle, which leaves a free lane in the picture.
        // Multiplying u and v by z below spreads the rocks over the picture alike at each depth.
        float u = side * random.range(0.42f, 1.7f), v = random.range(-1.1f, 1.1f);
        // The cube favours small rocks: a draw of 0.5 gives 0.17 before the factor for depth, a
        // draw near 1 gives 0.65.
        float size = (0.10f + 0.55f * std::pow(random.next(), 3.0f)) * (0.6f + z * 0.10f);
        Rock rock{{u * z * 0.80f, v * z * 0.72f, z}, size};
        bool free = true;
        for (Rock const& other : rocks)
            free &= length(other.at - rock.at) > other.size + rock.size + 0.15f;
        if (free)
            rocks.push_back(rock);
    }
    return rocks;
}

void paint_amber_drift(Canvas& canvas, Film& film)
{
    const std::vector<Rock> rocks = scatter_rocks();
    const Vec3 sun = normalize({0.66f, 0.36f, 1});
    auto rough = [](Rock const& rock, Vec3 p, int detail) {
        Vec3 q = (p - rock.at) * (1 / rock.size), seed = rock.at * 3;
        Vec3 stretched(q.x * (0.85f + 0.3f * unit(hash(int(seed.x * 50)))), q.y * 1.15f, q.z);
        float d = length(stretched) - 0.78f;
        // Noise is skipped this far out, and the distance is scaled back from rock sizes to scene
        // units.
        if (d > 0.8f)
            return d * rock.size;
        d -= 0.34f * fbm(q * 0.9f + seed, 3) + 0.10f * fbm(q * 3.1f + seed, detail);
        float pit = cells(q * 1.7f + seed), small = cells(q * 4.1f + seed);
        d += 0.10f * step(0.42f, 0.18f, pit) + 0.035f * step(0.36f, 0.16f, small);
        return d * rock.size * 0.72f;
    };
    auto field = [&](Vec3 p) {
        float d = 2.5f;
        for (const Rock& rock : rocks) {
            // Until the ray is within 0.25 of a sphere of 1.55 sizes, that sphere's distance
            // stands in for the rock, which spares the noise for nearly the whole field. The start
            // value of 2.5 limits the stride in empty space.
            float far = length(p - rock.at) - rock.size * 1.55f;
            d = std::min(d, far > 0.25f ? far : rough(rock, p, 5));
        }
        return d;
    };
    auto sky = [&](Vec3 way) {
        float near_sun = std::max(dot(way, sun), 0.0f);
        float dust = fbm(warp(way * 2.4f, 0.9f, 4), 6), lane = std::fabs(way.y - 0.32f * way.x + 0.06f + 0.1f * dust);
        Vec3 c = rgb(0x070605) + rgb(0x6a4a1c) * (0.55f * std::max(0.0f, 0.35f + dust) * std::exp(-lane * 3.4f));
        c += rgb(0x1a4a38) * (0.30f * std::max(0.0f, 0.2f - dust) * std::exp(-lane * 1.8f));
        // A wide and a narrow glow, then the disc itself, which is full within 0.7 degrees of the
        // sun's direction and gone at 1.1.
        c += rgb(0xffb450) * (0.20f * std::pow(near_sun, 40.0f) + 0.035f * std::pow(near_sun, 5.0f)) +
             Vec3(1, 0.85f, 0.55f) * (6 * step(0.99982f, 0.99992f, near_sun));
        Vec3 p = way * 62;
        float star = std::pow(unit(hash(int(std::floor(p.x)), int(std::floor(p.y)), int(std::floor(p.z)))), 9.0f);
        float d = cells(p);
        return c + Vec3(1, 0.92f, 0.8f) * (star * std::exp(-d * d * 260) * 2.2f);
    };
    canvas.paint(2, [&](float u, float v) {
        // The beacon added after painting projects the sun with the same 1.38, to about (0.91,
        // 0.50). Change both together, or the glare leaves the sun.
        Vec3 way = normalize({u, v, 1.38f});
        float t = march({0, 0, 0}, way, 19, 0.85f, field);
        Vec3 c;
        if (t < 0) {
            c = sky(way);
            // Gives the haze below a length to work with; the sky then takes a quarter of it,
            // about 18 %, so the stars remain visible.
            t = 19;
        } else {
            Vec3 p = way * t, n = facing(p, 0.0012f * t + 0.001f, field);
            float lit = clamp01(dot(n, sun)) * shadow(p + n * 0.03f, sun, 4, 9, field);
            float side = clamp01(dot(n, normalize({-0.7f, 0.35f, -0.4f})));
            Vec3 rock = mix(rgb(0x3c342a), rgb(0x8a7658), clamp01(0.45f + 0.8f * fbm(p * 4, 5)));
            float rim = std::pow(1 - clamp01(-dot(n, way)), 3.0f) * clamp01(dot(n, sun) + 0.35f);
            c = rock * (rgb(0xffc070) * (lit * 3.4f) + rgb(0x4a8a78) * (side * 0.42f) + rgb(0x30261a) * 0.5f) +
                rgb(0xffb860) * (rim * 0.22f);
        }
        float haze = 1 - std::exp(-std::pow(t / 17, 2.0f));
        c = mix(c, rgb(0x2e2210) + rgb(0xffb450) * (0.16f * std::pow(std::max(dot(way, sun), 0.0f), 8.0f)),
                haze * (t < 19 ? 1 : 0.25f));
        return c;
    });
    // The sun's glare, over the rocks in front of it.
    add_beacon(canvas, 1.38f * sun.x / sun.z, 1.38f * sun.y / sun.z, 5, Vec3(1.1f, 0.75f, 0.38f), 0.5f);
    film.exposure = 0.95f;
    film.calm = 0.40f;
    film.calm_x = -0.05f;
}
