// Backgrounds with a landscape: rays are marched to the ground, which is lit by one light in the sky and fades into
// haze.
#include "resources/art/scenery/scenes.h"

namespace {

// Paints three landscapes by following a ray for each picture point to a ground defined by a
// height function. A painter first sets up its camera and copies a plain form of its height
// function into a Terrain grid; march finds the ground on that grid, slope takes the normal from a
// more detailed form of the function, and sunlight looks for shadows on the grid again. Rays for
// which march returns -1 get sky, stars and a moon or planet instead. The grid must be complete
// before canvas.paint starts, because the rays read from it.
struct Camera {
    Vec3 from;
    Vec3 right, up, ahead;
    float zoom;

    // Target must differ from eye, and the view must not run straight up or down, or one of the
    // vectors to normalize has no length. With ahead = +z the cross products give right = +x and
    // up = +y; up needs no normalize, as ahead and right are perpendicular unit vectors.
    Camera(Vec3 eye, Vec3 target, float zoom_in) : from(eye), zoom(zoom_in)
    {
        ahead = normalize(target - eye);
        right = normalize(cross({0, 1, 0}, ahead));
        up = cross(ahead, right);
    }
    // Zoom is the distance to a picture plane on which v runs from -1 to 1. At zoom 1.45 the top
    // edge, v = 1, lies atan(1 / 1.45), about 35 degrees, above the centre.
    Vec3 way(float u, float v) const { return normalize(ahead * zoom + right * u + up * v); }
    // Returns where a distant direction appears in the picture (x = u, y = v).
    Vec3 screen(Vec3 far) const { return Vec3(dot(far, right), dot(far, up), 0) * (zoom / dot(far, ahead)); }
};

// A round moon, drawn in picture coordinates so that the wide lens cannot stretch it.
struct Moon {
    Vec3 at; // centre in the picture
    float radius;
    Vec3 light; // direction the light comes from, z towards the viewer
    Vec3 tint;

    // The painters use this to leave out stars behind the disc. draw adds light to the colour and
    // does not replace it, so a star would otherwise shine through the unlit part.
    bool covers(float u, float v) const { return std::hypot(u - at.x, v - at.y) < radius; }
    void draw(float u, float v, Vec3& colour) const
    { // the unlit part keeps the colour of the air
        float x = (u - at.x) / radius, y = (v - at.y) / radius, r2 = x * x + y * y;
        if (r2 > 1)
            return;
        // n is the point of a unit sphere that faces the viewer here. Adding the moon's own
        // position shifts the noise, so two moons in one sky get different markings.
        Vec3 n(x, y, std::sqrt(1 - r2)), face = n * 2.4f + at * 7;
        float ground = 0.80f + 0.75f * fbm(face, 6);
        // Three sizes of crater, each with a bright rim around d = 0.26 and a dark floor inside
        // it. The factor 4 narrows the rim: it starts to fade 0.065 from its middle and is gone at
        // 0.075.
        for (float size : {1.3f, 2.9f, 6.0f}) {
            float d = cells(face * size);
            ground += 0.10f * step(0.30f, 0.26f, std::fabs(d - 0.26f) * 4) - 0.16f * step(0.26f, 0.18f, d);
        }
        // The last factor fades the rim of the disc between r2 = 0.95 and 1, the outer 2.5 % of
        // the radius, which avoids a jagged edge. The lower bound of 0.1 keeps overlapping craters
        // from turning the ground negative.
        colour += tint * (clamp01(dot(n, normalize(light))) * std::max(ground, 0.1f) * step(1, 0.95f, r2));
    }
};

// Heights, computed once on a grid that is finest near the camera. Each ray reads a few hundred heights, so computing
// them each time would be too slow.
class Terrain {
public:
    // The height function must convert to a plain function pointer, because beyond_ keeps one; a
    // lambda with captures will not compile. It is called from several threads at once, so it must
    // not change shared state.
    template <class Height>
    Terrain(Camera const& camera, float reach, Height height)
        : eye_(camera.from), first_(std::log(0.25f)), rows_per_unit_(row_count / (std::log(reach) - first_)),
          beyond_(height), heights_(size_t(column_count) * row_count)
    {
#pragma omp parallel for schedule(dynamic, 8)
        for (int row = 0; row < row_count; ++row) {
            // Rows are evenly spaced in the logarithm of the depth, from 0.25 to about reach. With
            // reach = 48 there are 2600 / ln(192), about 495, rows per unit, so each row lies 0.2
            // % deeper than the one before.
            float depth = std::exp(first_ + row / rows_per_unit_);
            for (int column = 0; column < column_count; ++column) {
                // The grid widens with depth like the view itself: at depth 10 it spans 40 units,
                // with columns 0.013 apart. Depth counts from fan_setback behind the eye, so the
                // ground beside the camera is covered too.
                float side = (float(column) / (column_count - 1) * 2 - 1) * fan_spread;
                heights_[size_t(row) * column_count + column] =
                    height(eye_.x + side * depth, eye_.z + depth - fan_setback);
            }
        }
    }
    // Inverts the mapping used by the constructor and blends the four nearest grid heights. Points
    // outside the fan fall back to the height function itself, which is slower but has no limits.
    float operator()(float x, float z) const
    {
        float depth = z - eye_.z + fan_setback;
        // A little more than the 0.25 of the first row, so the logarithm gives a row above 0 and
        // the division by depth cannot meet zero or a point behind the fan.
        if (depth > 0.26f) {
            float column = ((x - eye_.x) / (depth * fan_spread) + 1) * 0.5f * (column_count - 1);
            float row = (std::log(depth) - first_) * rows_per_unit_;
            // The upper limits stop one short of the last column and row because the blend also
            // reads the neighbours at i + 1 and j + 1.
            if (column >= 0 && column < column_count - 1 && row < row_count - 1) {
                int i = int(column), j = int(row);
                float const* h = &heights_[size_t(j) * column_count + i];
                return mix(mix(h[0], h[1], column - i), mix(h[column_count], h[column_count + 1], column - i), row - j);
            }
        }
        return beyond_(x, z);
    }

private:
    static constexpr int column_count = 3000, row_count = 2600;
    // The spread must exceed half the picture width divided by the zoom, or rays at the sides
    // leave the grid. The widest lens here gives 1.6 / 1.25 = 1.28. This holds for cameras that
    // look roughly along +z, as the grid does not turn with them.
    static constexpr float fan_spread = 2.0f, fan_setback = 0.6f;
    Vec3 eye_;
    // Keep this order: members are initialised as declared, and rows_per_unit_ is computed from
    // first_.
    float first_, rows_per_unit_;
    float (*beyond_)(float x, float z);
    std::vector<float> heights_;
};

// Returns the distance along the ray to the ground, or -1.
template <class Height>
float march(Vec3 from, Vec3 way, float reach, Height const& height)
{
    float t = 0.02f, last = 0;
    // A ray that uses up its 420 steps counts as a miss, just like one that passes reach.
    for (int i = 0; i < 420 && t < reach; ++i) {
        Vec3 p = from + way * t;
        float above = p.y - height(p.x, p.z);
        // The tolerance grows with distance, as a pixel covers more ground there: 0.006 at t = 10.
        if (above < 0.0006f * t) {
            float lo = last, hi = t; // halve the last stride to find the surface
            // Eight halvings narrow the gap to 1/256 of the stride. If the ray had only come
            // within the tolerance and was still above the ground, lo moves up each time and hi
            // stays at t.
            for (int k = 0; k < 8; ++k) {
                float m = (lo + hi) / 2;
                Vec3 q = from + way * m;
                (q.y < height(q.x, q.z) ? hi : lo) = m;
            }
            return hi;
        }
        last = t;
        // The gap is measured straight down, not to the nearest ground, so only 42 % of it is
        // taken, or a steep slope ahead could be jumped. The lower bound keeps a ray that skims
        // the ground moving.
        t += std::max(above * 0.42f, 0.0035f * t);
    }
    return -1;
}

// Compares heights e to either side, which gives the upward normal (-dh/dx, 1, -dh/dz) scaled by
// 2e. On ground that rises 0.1 per unit of x, e = 0.05 yields (-0.01, 0.1, 0) before normalize. A
// larger e smooths small bumps away; it must not be 0.
template <class Height>
Vec3 slope(float x, float z, float e, Height const& height)
{
    return normalize({height(x - e, z) - height(x + e, z), 2 * e, height(x, z - e) - height(x, z + e)});
}

// Returns 1 in full light and 0 in shadow. The narrowest clearance relative to distance sets the
// half-shadow: with softness 22, passing 0.1 above the ground at distance 4 leaves 0.1 * 22 / 4 =
// 0.55. Callers start a little off the surface so that the ground does not shade itself.
template <class Height>
float sunlight(Vec3 from, Vec3 sun, float reach, float softness, Height const& height)
{
    float light = 1, t = 0.03f;
    for (int i = 0; i < 140 && t < reach; ++i) {
        Vec3 p = from + sun * t;
        float above = p.y - height(p.x, p.z);
        light = std::min(light, above * softness / t);
        if (light <= 0)
            return 0;
        t += std::max(above * 0.35f, 0.012f + 0.01f * t);
    }
    return clamp01(light);
}

float dome_stars(Vec3 way, float cell)
{ // stars fixed to the sky, so they stay sharp at any size
    Vec3 p = way * cell;
    float d = cells(p);
    uint32_t h = hash(int(std::floor(p.x)), int(std::floor(p.y)), int(std::floor(p.z)));
    // The ninth power leaves few bright stars: a value of 0.9 gives 0.39, but 0.5 gives only
    // 0.002.
    float power = std::pow(unit(h), 9.0f);
    return power * std::exp(-d * d * 260);
}

} // namespace

// ------------------------------------------------------------ dune dusk

static float dune_height(float x, float z, bool ripples)
{
    // Long waves of sand, steep on the lee side; far mesas close the horizon.
    float bend = 1.3f * noise({x * 0.10f, z * 0.10f, 2}) + 0.5f * noise({x * 0.3f, z * 0.3f, 7});
    float along = z * 0.42f + x * 0.17f + bend * 1.7f, whole = std::floor(along), part = along - whole;
    // Each wave climbs over 72 % of its length and drops over the remaining 28 %. It is 0 at both
    // ends, which hides the jump where the next wave takes its own height from whole.
    float wave = part < 0.72f ? step(0, 0.72f, part) : 1 - step(0.72f, 1, part);
    float h = wave * (0.55f + 0.35f * noise({x * 0.2f, whole * 1.7f, 4})) + 0.28f * noise({x * 0.16f, z * 0.16f, 9});
    float mesa = step(22, 24, z) * step(0.06f, 0.11f, fbm({x * 0.07f + 3.2f, z * 0.03f, 5}, 4) + 0.006f * std::fabs(x));
    h += mesa * (2.2f + 0.9f * fbm({x * 0.3f, z * 0.3f, 1}, 4));
    // Ripples shrink to nothing at z = 9, so the limit leaves no visible line, and they vanish
    // towards the crests through 1 - wave.
    if (ripples && z < 9)
        h += 0.0016f * std::sin(z * 58 + x * 19 + 11 * noise({x * 0.9f, z * 0.9f, 3})) * (1 - z / 9) * (1 - wave);
    return h;
}

// Rays and shadows use the ground without ripples; these enter only through the normal, where they
// catch the low light.
void paint_dune_dusk(Canvas& canvas, Film& film)
{
    Camera camera({1.9f, 1.66f, -0.2f}, {2.0f, 1.96f, 9}, 1.45f);
    const Vec3 sun = normalize({0.98f, 0.085f, 0.72f});
    const Moon large{{-0.88f, 0.60f, 0}, 0.165f, {0.80f, -0.30f, 0.10f}, rgb(0xffd2a8) * 0.62f};
    const Moon small{{-0.50f, 0.83f, 0}, 0.042f, {0.80f, -0.30f, 0.10f}, rgb(0xc9b6e0) * 0.60f};
    const Terrain smooth(
        camera, 48, +[](float x, float z) { return dune_height(x, z, false); });
    // Also supplies the haze colour below, so distant ground melts into the sky behind it.
    auto air = [&](Vec3 way) {
        float up = std::max(way.y, 0.0f), near_sun = std::max(dot(way, sun), 0.0f);
        Vec3 c = mix(rgb(0x5e3340), rgb(0x2a2240), step(0, 0.20f, up));
        c = mix(c, rgb(0x0a0d1e), step(0.12f, 0.52f, up));
        return c + rgb(0xff8238) *
                       ((0.55f * std::pow(near_sun, 26.0f) + 0.14f * std::pow(near_sun, 4.0f)) * std::exp(-up * 6));
    };
    canvas.paint(2, [&](float u, float v) {
        Vec3 way = camera.way(u, v);
        auto rippled = [](float x, float z) { return dune_height(x, z, true); };
        float t = march(camera.from, way, 46, smooth);
        if (t < 0) {
            Vec3 c = air(way);
            float up = std::max(way.y, 0.0f), near_sun = std::max(dot(way, sun), 0.0f);
            // Dividing by the elevation crowds the wisps together towards the horizon, as a flat
            // layer of cloud would look; 0.12 keeps the quotient finite there.
            float wisps = fbm({way.x * 3 / (up + 0.12f), way.y * 26, way.z}, 5) + 0.05f;
            c += rgb(0xd86a58) * (step(0.05f, 0.5f, wisps) * 0.26f * std::exp(-up * 6) * (0.2f + near_sun));
            c += Vec3(0.9f, 0.85f, 1) * (dome_stars(way, 46) * step(0.12f, 0.5f, way.y) *
                                         (large.covers(u, v) || small.covers(u, v) ? 0 : 1.8f));
            large.draw(u, v, c);
            small.draw(u, v, c);
            return c;
        }
        // The sampling distance grows with t, so that ripples too small for a far pixel do not
        // turn into noise.
        Vec3 p = camera.from + way * t, n = slope(p.x, p.z, 0.004f + 0.0015f * t, rippled);
        Vec3 sand = mix(rgb(0x8a5038), rgb(0xb97c50), clamp01(0.5f + fbm(p * 0.8f, 4)));
        if (p.z > 21)
            sand = mix(rgb(0x4a2830), rgb(0x7c443c), clamp01(0.5f + fbm({p.x * 0.2f, p.y * 7, 2}, 4)));
        float lit = clamp01(dot(n, sun)) * sunlight(p + n * 0.01f, sun, 14, 22, smooth);
        Vec3 c = sand * (rgb(0xff9450) * (lit * 1.9f) + rgb(0x5a5490) * (0.30f + 0.34f * n.y) +
                         rgb(0xffb890) * (0.16f * clamp01(dot(n, normalize({-0.5f, 0.5f, 0.3f})))));
        // Two kinds of haze: one thickens with distance, and alone covers 63 % at t = 19, the
        // other lies close to the ground and thins out above 0.3.
        float haze = 1 - std::exp(-std::pow(t / 19, 1.9f) - 0.035f * t * std::exp(-std::max(p.y - 0.3f, 0.0f) * 3));
        return mix(c, air({way.x, 0.015f, way.z}) * 0.85f, clamp01(haze));
    });
    film.exposure = 0.86f;
    film.saturation = 0.88f;
    film.calm = 0.40f;
    film.calm_y = -0.05f;
}

// ------------------------------------------------------------ frost pass

static float pass_height(float x, float z, int octaves)
{
    // The middle of the valley winds with z. The walls rise from 0.15 to 3.6 to either side of it,
    // and a second range is added from z = 6 on.
    float centre = 0.55f * std::sin(z * 0.35f + 0.6f) + 0.25f * noise({0, z * 0.5f, 4});
    float side = std::fabs(x - centre), wall = step(0.15f, 3.6f, side), far = step(6, 13, z);
    return wall * (0.6f + 2.5f * ridged({x * 0.42f, z * 0.42f, 3.7f}, octaves, 0.47f)) +
           0.16f * fbm({x * 1.3f, z * 1.3f, 1}, std::min(octaves, 5)) +
           far * (0.35f + 1.6f * ridged({x * 0.22f + 4, z * 0.22f, 8}, octaves, 0.47f)) - 0.2f;
}

void paint_frost_pass(Canvas& canvas, Film& film)
{
    Camera camera({0.1f, 0.85f, -2.4f}, {0.15f, 1.42f, 4}, 1.25f);
    const Vec3 moon_way = normalize({-0.60f, 0.50f, 0.62f});
    // Projecting the light's own direction puts the disc where the shadows say it must be.
    const Moon moon{camera.screen(moon_way), 0.072f, {0.35f, 0.25f, 0.9f}, rgb(0xe2edff) * 1.35f};
    const Terrain coarse(
        camera, 38, +[](float x, float z) { return pass_height(x, z, 8); });
    auto fine = [](float x, float z) { return pass_height(x, z, 9); };
    // A watch-fire on the slope is the only warm light.
    Vec3 fire(1.62f, 0, 3.3f);
    // The height comes from the same grid that the rays hit, so the fire stays on the visible
    // slope if the terrain changes.
    fire.y = coarse(fire.x, fire.z) + 0.05f;

    auto sky = [&](Vec3 way) {
        float up = clamp01(way.y), near_moon = std::max(dot(way, moon_way), 0.0f);
        Vec3 c = mix(rgb(0x1e3a56), rgb(0x0a152c), step(0, 0.35f, up));
        c = mix(c, rgb(0x040816), step(0.3f, 0.8f, up));
        return c + rgb(0x7fb0e8) * (0.20f * std::pow(near_moon, 60.0f) + 0.07f * std::pow(near_moon, 9.0f));
    };
    auto northern_light = [&](Vec3 way) {
        float fold = way.x * 2.0f + 0.5f * std::sin(way.x * 5 + 1) + 0.7f * noise({way.x * 2.5f, 1, 5});
        // foot is the wavy lower edge of the curtain, between 0.13 and 0.27, and rise is the
        // height above it in units of 0.34. At way.y = 0.37 over a foot of 0.20, rise is 0.5 and
        // the light has faded to exp(-1.2) = 0.30.
        float foot = 0.20f + 0.07f * std::sin(fold * 2.3f), rise = (way.y - foot) / 0.34f;
        if (rise < 0)
            return 0.0f;
        float rays = 0.55f + 0.7f * noise({way.x * 30, way.y * 0.8f, 6}) + 0.3f * noise({way.x * 9, 0, 2});
        return std::max(rays, 0.0f) * step(0, 0.10f, rise) * std::exp(-rise * 2.4f) * step(-0.35f, 0.25f, way.x);
    };
    canvas.paint(2, [&](float u, float v) {
        Vec3 way = camera.way(u, v);
        float t = march(camera.from, way, 34, coarse);
        Vec3 c;
        if (t < 0) {
            c = sky(way) + Vec3(0.8f, 0.9f, 1.1f) *
                               (dome_stars(way, 60) * step(0.1f, 0.5f, way.y) * (moon.covers(u, v) ? 0 : 2.2f));
            float glow = northern_light(way);
            c += mix(rgb(0x35e0a8), rgb(0x5a6cff), clamp01((way.y - 0.3f) * 3)) * (glow * 0.16f);
            moon.draw(u, v, c);
            // The glow of the fire below needs a real ray length: with t = -1 the clamp would get
            // an upper limit under its lower one.
            t = 34;
        } else {
            Vec3 p = camera.from + way * t, n = slope(p.x, p.z, 0.0022f * t + 0.001f, fine);
            float snow = step(0.42f, 0.62f, n.y + 0.18f * fbm(p * 5, 4));
            n = normalize(mix(n, slope(p.x, p.z, 0.05f, coarse), snow * 0.8f)); // snow fills the small hollows
            Vec3 ground = mix(rgb(0x2a3038) * (0.7f + 0.8f * ridged(p * 4, 4)), rgb(0xc4d2e6), snow);
            float lit = clamp01(dot(n, moon_way)) * sunlight(p + n * 0.012f, moon_way, 7, 16, coarse);
            c = ground * (rgb(0xa2c4ff) * (lit * 0.62f) + rgb(0x3a5c92) * (0.14f + 0.17f * n.y));
            Vec3 to = fire - p;
            // The 0.02 limits the light right beside the fire, and the 0.25 lets it reach slightly
            // round slopes that face away.
            c += ground * rgb(0xff8a3a) * (0.07f * clamp01(dot(n, normalize(to)) + 0.25f) / (0.02f + dot(to, to)));
            float mist =
                1 - std::exp(-std::pow(t / 17, 1.5f) - 0.13f * t * std::exp(-std::max(p.y, 0.0f) * 2.6f) *
                                                           (0.6f + 0.7f * fbm({p.x * 0.5f, p.y, p.z * 0.5f}, 4)));
            c = mix(c, mix(rgb(0x182e48), sky({way.x, 0.05f, way.z}), 0.6f), clamp01(mist));
        }
        // Adds the light of the fire that is scattered in the air along the ray.
        Vec3 to = fire - camera.from;
        // Finds the point of the visible ray that passes nearest to the fire; miss is their
        // distance. The glow halves at miss = 0.04, where miss squared equals 0.0016, and the step
        // removes it when ground stands in front of the fire.
        float along = std::clamp(dot(to, way), 0.0f, t), miss = length(to - way * along);
        return c + rgb(0xff9a48) * (0.0045f / (0.0016f + miss * miss) * step(-0.02f, 0.08f, t - length(to) + 0.05f));
    });
    film.exposure = 0.85f;
    film.calm = 0.42f;
    film.calm_x = 0.05f;
}

// ------------------------------------------------------------ ice moon

static float ice_seam(float x, float z)
{
    // The height and the light in the cracks both call this, which keeps the glow inside the
    // grooves.
    return plates(x * 0.27f + 3 + 0.25f * noise({x * 0.4f, z * 0.4f, 1}),
                  z * 0.27f + 0.25f * noise({x * 0.4f, z * 0.4f, 6}));
}

static float ice_height(float x, float z, int octaves)
{
    // A frozen sea: broad plates, pressure ridges along their seams, crags far away.
    float seam = ice_seam(x, z);
    float h = 0.10f * noise({x * 0.25f, z * 0.25f, 3}) + 0.02f * fbm({x * 1.5f, z * 1.5f, 3}, std::min(octaves, 4));
    // A broad ridge is raised where seam is below 0.16, then a narrower groove is cut into its
    // middle below 0.030.
    h += (0.11f + 0.26f * ridged({x * 1.1f, z * 1.1f, 5}, octaves)) * step(0.16f, 0.03f, seam) -
         0.13f * step(0.030f, 0.010f, seam);
    float side = std::fabs(x + 0.5f);
    // Crags begin nearer to the middle as z grows: 2.6 from x = -0.5 at z = 0, but only 1.6 at z =
    // 10. This closes the view in the distance.
    return h + step(2.6f, 8, side + z * 0.10f) * (0.2f + 2.6f * ridged({x * 0.24f, z * 0.24f, 2}, octaves, 0.46f)) *
                   step(0.5f, 6, z);
}

void paint_ice_moon(Canvas& canvas, Film& film)
{
    Camera camera({-0.2f, 0.78f, -1.2f}, {-0.1f, 1.36f, 5}, 1.30f);
    const Vec3 sun = normalize({-0.78f, 0.30f, 0.30f});
    const Vec3 giant(0.62f, 0.52f, 0);
    float const size = 0.46f;
    const Terrain coarse(
        camera, 42, +[](float x, float z) { return ice_height(x, z, 7); });
    auto fine = [](float x, float z) { return ice_height(x, z, 9); };
    auto sky = [&](float u, float v, Vec3 way) {
        Vec3 c = mix(rgb(0x14304a), rgb(0x040914), step(-0.05f, 0.42f, way.y));
        float x = (u - giant.x) / size, y = (v - giant.y) / size, r2 = x * x + y * y;
        if (r2 < 1) {
            Vec3 n(x, y, std::sqrt(1 - r2));
            float lat = n.y * 0.93f + n.x * 0.36f, curl = fbm(warp({n.x * 2, lat * 7, n.z * 2}, 0.7f, 4), 6);
            float band = fbm({1, lat * 6 + curl * 0.7f, 4}, 4, 0.7f);
            Vec3 cloud = mix(rgb(0x1c4a78), rgb(0x9cc8e0), step(-0.4f, 0.4f, band + 0.2f * curl));
            float day = step(-0.08f, 0.8f, dot(n, normalize({-0.85f, 0.32f, 0.12f})));
            // The night side keeps half of the sky colour rather than turning black, as if seen
            // through air.
            c = mix(c, c * 0.5f + cloud * (day * 0.85f), step(1, 0.985f, r2));
            c += rgb(0x6fc0f0) * (0.35f * std::pow(1 - n.z, 3.0f) * day);
        } else {
            c += Vec3(0.85f, 0.93f, 1.1f) * (dome_stars(way, 58) * 2.4f * step(0.02f, 0.4f, way.y));
            c += rgb(0x4a9ad8) * (0.16f * std::exp(-(std::sqrt(r2) - 1) * 14) * clamp01(-x * 0.8f + y * 0.3f));
        }
        return c;
    };
    canvas.paint(2, [&](float u, float v) {
        Vec3 way = camera.way(u, v);
        float t = march(camera.from, way, 38, coarse);
        if (t < 0)
            return sky(u, v, way);
        Vec3 p = camera.from + way * t, n = slope(p.x, p.z, 0.0018f * t + 0.001f, fine);
        float seam = ice_seam(p.x, p.z), frost = clamp01(0.45f + 0.9f * fbm(p * 1.7f, 6));
        Vec3 ice = mix(rgb(0x2f5f80), rgb(0xaecbdc), frost);
        float lit = clamp01(dot(n, sun)) * sunlight(p + n * 0.012f, sun, 8, 14, coarse);
        // way runs from the eye to the ground, so subtracting it adds the direction back to the
        // eye. The highlight peaks where the normal halves the angle between sun and eye.
        Vec3 half = normalize(sun - way);
        float gloss = std::pow(clamp01(dot(n, half)), 60.0f) * (1 - frost) * lit;
        Vec3 c = ice * (rgb(0xd8ecff) * (lit * 0.80f) + rgb(0x2c5c8c) * (0.16f + 0.22f * n.y)) +
                 Vec3(0.7f, 0.85f, 1) * (gloss * 0.8f);
        c += rgb(0x35c8f0) * (0.34f * step(0.030f, 0.004f, seam) * step(11, 3, p.z)); // light from the deep cracks
        float haze = 1 - std::exp(-std::pow(t / 21, 1.7f) - 0.03f * t * std::exp(-std::max(p.y, 0.0f) * 3));
        return mix(c, rgb(0x163450) * 0.9f, clamp01(haze));
    });
    film.exposure = 0.82f;
    film.calm = 0.42f;
    film.calm_x = -0.1f;
}
