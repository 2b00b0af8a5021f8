/*
 * Computes the noise that shapes painted scenes, adds stars to a canvas of linear light, and turns
 * the finished canvas into an 8-bit PNG. The noise functions depend only on their arguments, so
 * the same scene comes out whatever the number of threads. Blurring gives a new canvas, while
 * stars and beacons add to the one they get. Developing comes last: it grades the canvas in place,
 * measures the result behind the text, and only then darkens, adds grain and writes, so a canvas
 * should be developed once.
 */
#include "resources/art/scenery/canvas.h"

#include <cstdio>
#include <cstdlib>
#include <png.h>

// ---------------------------------------------------------------- noise

static float gradient(uint32_t h, float x, float y, float z)
{
    switch (h & 15) { // the twelve cube edges, four of them twice
    case 0:
    case 12: return x + y;
    case 1:
    case 14: return y - x;
    case 2: return x - y;
    case 3: return -x - y;
    case 4: return x + z;
    case 5: return z - x;
    case 6: return x - z;
    case 7: return -x - z;
    case 8: return y + z;
    case 9:
    case 13: return z - y;
    case 10: return y - z;
    default: return -y - z;
    }
}

// Blends the slopes of the eight lattice corners around p. Each slope is zero at its own corner,
// so the noise is 0 at every whole-numbered point.
float noise(Vec3 p)
{
    // Rounds down before the cast, because a cast alone rounds towards zero. For -0.3 the cell is
    // -1 and the offset 0.7; a plain cast would give cell 0 and a mirrored seam at the origin.
    float fx = std::floor(p.x), fy = std::floor(p.y), fz = std::floor(p.z);
    int x = int(fx), y = int(fy), z = int(fz);
    float u = p.x - fx, v = p.y - fy, w = p.z - fz;
    // The first and second derivatives of this curve are 0 at both ends, so neighbouring cells
    // join without a visible crease.
    auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    float a = ease(u), b = ease(v), c = ease(w);
    auto corner = [&](int i, int j, int k) { return gradient(hash(x + i, y + j, z + k) >> 9, u - i, v - j, w - k); };
    float near = mix(mix(corner(0, 0, 0), corner(1, 0, 0), a), mix(corner(0, 1, 0), corner(1, 1, 0), a), b);
    float far = mix(mix(corner(0, 0, 1), corner(1, 0, 1), a), mix(corner(0, 1, 1), corner(1, 1, 1), a), b);
    return mix(near, far, c);
}

// Each octave is turned a little, which hides the grid of the noise.
static Vec3 next_octave(Vec3 p)
{
    // The three rows form a pure rotation, so only the factor 2.03 changes the scale. The shift
    // keeps the octaves from all being zero at the origin.
    return Vec3(0.36f * p.x + 0.48f * p.y - 0.8f * p.z, -0.8f * p.x + 0.6f * p.y,
                0.48f * p.x + 0.64f * p.y + 0.6f * p.z) *
               2.03f +
           Vec3(17.1f, 5.3f, 9.7f);
}

// With a gain of 0.5 the amplitudes are 0.5, 0.25, 0.125 and so on, and add up to less than 1. The
// final factor stretches the result, since noise rarely comes near its limits.
float fbm(Vec3 p, int octaves, float gain)
{
    float sum = 0, amplitude = 0.5f;
    for (int i = 0; i < octaves; ++i, amplitude *= gain, p = next_octave(p))
        sum += amplitude * noise(p);
    return sum * 1.25f;
}

// Crests lie where the noise crosses zero. Dividing by the sum of the amplitudes keeps the result
// in 0..1 for any gain, but needs at least one octave.
float ridged(Vec3 p, int octaves, float gain)
{
    float sum = 0, amplitude = 0.5f, weight = 1, total = 0;
    for (int i = 0; i < octaves; ++i, amplitude *= gain, p = next_octave(p)) {
        float r = 1 - std::fabs(noise(p)) * 1.4f;
        r = r > 0 ? r * r : 0;
        sum += amplitude * r * weight;
        total += amplitude;
        // The next octave counts only as far as this one is near a crest, so valleys stay smooth.
        // Noise of 0.25 gives r = 0.65 squared, about 0.42, and a weight of about 0.68.
        weight = clamp01(r * 1.6f);
    }
    return sum / total;
}

// Each unit cell holds one point, placed by its hash, and the 27 cells around p are searched. No
// point among them is farther away than about 3.5, so the starting value of 9 is always replaced.
float cells(Vec3 p, float* second)
{
    int x = int(std::floor(p.x)), y = int(std::floor(p.y)), z = int(std::floor(p.z));
    float best = 9, next = 9;
    for (int k = -1; k <= 1; ++k)
        for (int j = -1; j <= 1; ++j)
            for (int i = -1; i <= 1; ++i) {
                uint32_t h = hash(x + i, y + j, z + k);
                Vec3 point(x + i + unit(h), y + j + unit(hash(h)), z + k + unit(hash(h + 7)));
                float d = length(point - p);
                if (d < best) {
                    // The old nearest point becomes the second nearest; without this step it would
                    // be lost.
                    next = best;
                    best = d;
                } else if (d < next)
                    next = d;
            }
    if (second)
        *second = next;
    return best;
}

float plates(float px, float py)
{
    int x = int(std::floor(px)), y = int(std::floor(py));
    float best = 9, next = 9;
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i) {
            uint32_t h = hash(x + i, y + j, 5);
            float d = std::hypot(x + i + unit(h) - px, y + j + unit(hash(h)) - py);
            if (d < best) {
                next = best;
                best = d;
            } else if (d < next)
                next = d;
        }
    // On a border the two nearest points are equally far away, which gives 0. Inside a cell,
    // distances of 0.4 and 0.7 give 0.3.
    return next - best;
}

// The three fields are read at places far apart. With a common place all axes would move by the
// same amount, and p would only slide along a diagonal.
Vec3 warp(Vec3 p, float strength, int octaves)
{
    return p + Vec3(fbm(p + Vec3(3.1f, 7.7f, 1.3f), octaves), fbm(p + Vec3(21.4f, 2.9f, 8.8f), octaves),
                    fbm(p + Vec3(5.2f, 31.3f, 4.4f), octaves)) *
                   strength;
}

// ---------------------------------------------------------------- canvas

// Three box blurs in a row come close to a Gaussian, at any radius.
Canvas Canvas::blurred(float radius) const
{
    // The box is never narrower than three pixels, so even a radius of 0 blurs a little. A radius
    // of 5 gives a standard deviation of about 5.5 pixels after the three rounds.
    int box = std::max(1, int(std::lround(radius)));
    Canvas a = *this, b(width, height);
    auto pass = [&](Canvas const& in, Canvas& out, bool rows) {
        int lines = rows ? height : width, count = rows ? width : height;
#pragma omp parallel for
        for (int line = 0; line < lines; ++line) {
            auto index = [&](int i) {
                // Repeats the border pixels outwards, so the edges of the picture do not darken.
                i = std::clamp(i, 0, count - 1);
                return rows ? size_t(line) * width + i : size_t(i) * width + line;
            };
            // Holds the sum of the window around the current pixel. Each step adds the pixel that
            // enters and subtracts the one that leaves, so the cost does not grow with the radius.
            Vec3 sum;
            for (int i = -box; i <= box; ++i)
                sum += in.pixels[index(i)];
            for (int i = 0; i < count; ++i) {
                out.pixels[index(i)] = sum * (1.0f / (2 * box + 1));
                sum += in.pixels[index(i + box + 1)] - in.pixels[index(i - box)];
            }
        }
    };
    for (int i = 0; i < 3; ++i) {
        pass(a, b, true);
        // The second pass writes back into `a`, which makes it the input of the next round and the
        // final result.
        pass(b, a, false);
    }
    return a;
}

static Vec3 star_colour(float t)
{ // from orange through white to blue
    return t < 0.5f ? mix(Vec3(1, 0.62f, 0.38f), Vec3(1, 0.95f, 0.9f), t * 2)
                    : mix(Vec3(1, 0.95f, 0.9f), Vec3(0.55f, 0.75f, 1.1f), t * 2 - 1);
}

static void add_dot(Canvas& canvas, float x, float y, float radius, Vec3 light)
{
    // At three radii the light has dropped to exp(-9), about 0.0001 of its peak, so the cut is not
    // visible.
    int reach = int(std::ceil(radius * 3));
    for (int j = -reach; j <= reach; ++j)
        for (int i = -reach; i <= reach; ++i) {
            int px = int(x) + i, py = int(y) + j;
            if (px < 0 || py < 0 || px >= canvas.width || py >= canvas.height)
                continue;
            float dx = px + 0.5f - x, dy = py + 0.5f - y;
            canvas.at(px, py) += light * std::exp(-(dx * dx + dy * dy) / (radius * radius));
        }
}

// Star positions, sizes and number do not depend on the pixel width, so a small preview shows the
// same sky as a large picture of the same shape.
void add_stars(Canvas& canvas, uint32_t seed, float density, float brightness, float (*visibility)(float u, float v))
{
    Random random(seed);
    float scale = canvas.width / 1920.0f, aspect = float(canvas.width) / canvas.height;
    // The count refers to a picture of 1920 x 1200 px: a density of 10 gives 2304 candidates,
    // before some are dropped between clusters.
    int count = int(density * 1920 * 1200 / 10000);
    for (int i = 0; i < count; ++i) {
        float u = random.range(-aspect, aspect), v = random.range(-1, 1);
        // All numbers for a star are drawn before it can be skipped, so changing the clusters does
        // not move the stars that follow.
        float rank = random.next(), tint = random.next(), cluster = random.next();
        // Makes bright stars rare: a rank of 0.5 gives a power of about 0.04, a rank near 1 gives
        // about 1.78.
        float power = std::pow(rank, 14.0f) * 1.6f + std::pow(rank, 3.0f) * 0.16f + 0.02f;
        float clumps = step(-0.25f, 0.45f, fbm(Vec3(u * 1.3f, v * 1.3f, seed * 0.37f), 3));
        // Keeps a quarter of the stars in the emptiest places and all of them in the densest.
        if (cluster > 0.25f + 0.75f * clumps)
            continue;
        float seen = visibility ? visibility(u, v) : 1;
        float x = (u / aspect + 1) * 0.5f * canvas.width, y = (1 - v) * 0.5f * canvas.height;
        add_dot(canvas, x, y, (0.62f + 0.75f * power) * scale,
                star_colour(0.25f + 0.75f * tint) * (power * brightness * seen));
    }
}

void add_beacon(Canvas& canvas, float u, float v, float size, Vec3 colour, float spikes)
{
    float aspect = float(canvas.width) / canvas.height;
    float cx = (u / aspect + 1) * 0.5f * canvas.width, cy = (1 - v) * 0.5f * canvas.height;
    // Distances below are in units of `size` pixels at a height of 1200 px, so `size` must not be
    // 0.
    float unit_px = size * canvas.height / 1200.0f;
#pragma omp parallel for
    for (int y = 0; y < canvas.height; ++y)
        for (int x = 0; x < canvas.width; ++x) {
            float dx = (x + 0.5f - cx) / unit_px, dy = (y + 0.5f - cy) / unit_px;
            float r2 = dx * dx + dy * dy;
            if (r2 > 40000)
                continue;
            float core = std::exp(-r2 * 0.5f) * 6;
            // The small subtraction brings the halo to zero a little beyond 100 units, well inside
            // the cut at 200, so no disc edge shows.
            float halo = 0.35f / (1 + r2 * 0.06f) * std::exp(-std::sqrt(r2) * 0.02f) - 0.00006f;
            // Each product is narrow across one axis and long along the other; together they form
            // an upright cross.
            float ray = std::exp(-std::fabs(dy) * 1.6f) * std::exp(-std::fabs(dx) * 0.055f) +
                        std::exp(-std::fabs(dx) * 1.6f) * std::exp(-std::fabs(dy) * 0.055f);
            canvas.at(x, y) += colour * (core + std::max(halo, 0.0f)) + colour * (ray * 0.5f * spikes);
        }
}

// ---------------------------------------------------------------- film

static float tone(float v)
{ // soft shoulder, so bright places keep their colour
    // Negative light would upset the curve. An input of 1 gives about 0.80, and very large inputs
    // approach 1.03, which encode() clamps.
    v = std::max(v, 0.0f);
    return (v * (2.51f * v + 0.03f)) / (v * (2.43f * v + 0.59f) + 0.14f);
}

// The sRGB transfer curve, the inverse of what rgb() does. Linear 0.5 becomes about 0.735.
static float encode(float v)
{
    v = clamp01(v);
    return v <= 0.0031308f ? v * 12.92f : 1.055f * std::pow(v, 1 / 2.4f) - 0.055f;
}

static void write_png(std::string const& path, int width, int height, std::vector<uint8_t> const& rgb8)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = uint32_t(width);
    image.height = uint32_t(height);
    image.format = PNG_FORMAT_RGB;
    // A row stride of 0 means tightly packed rows, so the buffer needs exactly three bytes per
    // pixel. A failure ends the whole program, so callers get no error to handle.
    if (!png_image_write_to_file(&image, path.c_str(), 0, rgb8.data(), 0, nullptr)) {
        std::fprintf(stderr, "cannot write %s: %s\n", path.c_str(), image.message);
        std::exit(1);
    }
}

// How much a place is covered by transcripts, which fill the left three quarters of the picture.
static float text_share(float u)
{
    return step(1.20f, 0.72f, u);
}

static float brightness(Vec3 c)
{
    // The weights add up to 1, so a grey keeps its value and a change of saturation leaves
    // brightness alone.
    return dot(c, {0.2126f, 0.7152f, 0.0722f});
}

// The 95th percentile of the brightness behind text.
static float text_ground(Canvas& canvas)
{
    // Samples every fourth pixel each way and skips the top and bottom tenths. At least one sample
    // must remain, since the result is read from the list; with 1000 samples it is the one at
    // index 950.
    std::vector<float> tones;
    float aspect = float(canvas.width) / canvas.height;
    for (int y = canvas.height / 10; y < canvas.height * 9 / 10; y += 4)
        for (int x = 0; x < canvas.width; x += 4)
            if (text_share((float(x) / canvas.width * 2 - 1) * aspect) > 0.9f)
                tones.push_back(brightness(canvas.at(x, y)));
    std::nth_element(tones.begin(), tones.begin() + tones.size() * 19 / 20, tones.end());
    return tones[tones.size() * 19 / 20];
}

void develop(Canvas& canvas, Film const& film, std::string const& path, uint32_t seed)
{
    int width = canvas.width, height = canvas.height;
    float scale = width / 1920.0f, aspect = float(width) / height;
    auto place = [&](int x, int y) {
        return Vec3(((x + 0.5f) / width * 2 - 1) * aspect, 1 - (y + 0.5f) / height * 2, 0);
    };

    // The blurred copies must exist before the loop, which overwrites the canvas. Their weights in
    // the glow add up to 1, so bloom spreads light without adding any.
    Canvas small = canvas.blurred(5 * scale), large = canvas.blurred(34 * scale), haze = canvas.blurred(110 * scale);
#pragma omp parallel for
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            size_t i = size_t(y) * width + x;
            Vec3 at = place(x, y);
            Vec3& c = canvas.pixels[i];
            Vec3 glow = small.pixels[i] * 0.45f + large.pixels[i] * 0.35f + haze.pixels[i] * 0.2f;

            // Less detail and less light in the middle, where most text is shown.
            float du = (at.x - film.calm_x) / 1.25f, dv = (at.y - film.calm_y) / 0.85f;
            // Strongest at the centre and 0 outside the ellipse. With `calm` at 0.5, the centre
            // takes 37.5% of its colour from the blurred copies and keeps 72.5% of its light.
            float calm = film.calm * (1 - step(0.25f, 1.25f, std::sqrt(du * du + dv * dv)));
            c = mix(c, large.pixels[i] * 0.6f + small.pixels[i] * 0.4f, calm * 0.75f) * (1 - 0.55f * calm);

            c = mix(c, glow, film.bloom) * film.exposure;
            // Scaled so that the corners are at 1, whatever the aspect.
            float edge = std::sqrt(at.x * at.x / (aspect * aspect) + at.y * at.y) / 1.41421f;
            c *= 1 - film.vignette * step(0.45f, 1.05f, edge);
            c = mix(Vec3(brightness(c)), c, film.saturation);
            c = {tone(c.x), tone(c.y), tone(c.z)};
        }

    // Darkens the middle tones behind text until it is readable. Real lights (moon, flames) stay bright.
    constexpr float knee = 0.035f, readable = 0.108f;
    // Measured after grading, because the two limits above are tone-mapped values.
    float ground = text_ground(canvas);
    Canvas around = canvas.blurred(9 * scale);
    std::vector<uint8_t> bytes(size_t(width) * height * 3);
#pragma omp parallel for
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Vec3 at = place(x, y), c = canvas.at(x, y);
            float light = brightness(c);
            // The knee leaves shadows alone and also keeps the division by `light` away from zero.
            if (ground > readable && light > knee) {
                // Two straight pieces that meet at the ground, so no edge appears. With a ground
                // of 0.3, light of 0.3 is held at 0.108, while light of 1 keeps 0.85.
                float held = light < ground ? mix(knee, readable, (light - knee) / (ground - knee))
                                            : mix(readable, 0.85f, clamp01((light - ground) / (1 - ground)));
                c *= mix(1, held / light, text_share(at.x));
            }
            // Dims small stars and sparks behind text, where they would look like full stops and commas.
            float speck = brightness(around.at(x, y)) * 1.5f + 0.004f;
            // Measured again, since the step above may have darkened the pixel.
            light = brightness(c);
            if (light > speck)
                c *= mix(1, speck / light, 0.92f * step(1.0f, 0.62f, at.x));
            // The grain is the same in all three channels: it hides banding without changing colours.
            float grain = (unit(hash(x, y, int(seed))) + unit(hash(x, y, int(seed) + 1)) - 1) * film.grain;
            for (int k = 0; k < 3; ++k) {
                // Grain is added after encoding, so it is equally strong in dark and bright
                // places. The 0.5 turns the cut of the cast into rounding, and the clamp keeps the
                // value within a byte.
                float value = encode(k == 0 ? c.x : k == 1 ? c.y : c.z) * 255 + grain + 0.5f;
                bytes[(size_t(y) * width + x) * 3 + k] = uint8_t(std::clamp(value, 0.0f, 255.0f));
            }
        }
    write_png(path, width, height, bytes);
}
