/*
 * Tests painting, decoding and the memory of pictures, largely by rendering small scenes in a
 * TestWindow and comparing single pixels. The painting test is a table of scenes, while the
 * decoding tests call the functions directly with files and generated pixels. The last two tests
 * move the window's clock forward so that unused pixels are dropped, which makes the order of
 * frames and waiting times matter. The folder test redirects where assets are read from and has to
 * set this back at its end.
 */
#include "system/files.h"
#include "system/folders.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"
#include "toolkit/internal/drawing/picture.h"
#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace toolkit {
namespace {

using namespace std::string_literals;

constexpr Color black = rgb(0), red = rgb(0xff0000), blue = rgb(0x0000ff);

// Checked while compiling. The largest channel is 0.3529 * (1 + 0.7444) * 255 = 157, or 0x9d, the
// smallest 0.3529 * (1 - 0.7444) * 255 = 23, or 0x17, and the alpha 0.8 * 255 = 204, or 0xcc.
static_assert(hsla(0.5646766f, 0.7444445f, 0.3529412f, 0.8f) == rgba(0x17699dcc));

/// From 20 to 80 in both directions, in a window of 100.
Element square()
{
    return div().absolute().inset(20);
}

/// Red on the left, blue on the right.
Pixels two_tone(int width, int height)
{
    Pixels pixels{width, height};
    // The remainder is the column. With a width of 8, columns 0 to 3 are red and 4 to 7 blue.
    for (int index = 0; index < width * height; ++index)
        append_big_endian(pixels.rgba, (index % width < width / 2 ? red : blue).rgba);
    return pixels;
}

// Gives an image the same place as square(), so the expected points can be read alike.
Element pictured(Element element)
{
    return element.absolute().inset(20);
}

TEST(Painting, DrawsGradientsShadowsBordersClipsAndImages)
{
    struct Case {
        char const* name;
        Element (*build)();
        std::vector<std::pair<Point, Color>> expected;
    };
    // Points are in window coordinates, and black is what shows where nothing was painted.
    Case const cases[] = {
        {"a gradient at 0 degrees runs upwards",
         [] {
             // Two stops at the same place give a hard edge at y = 50, so both points have pure
             // colours.
             return square().bg(Gradient{0, red, blue, 0.5f, 0.5f});
         },
         {{{50, 70}, red}, {{50, 30}, blue}}},
        {"a gradient at 90 degrees runs to the right",
         [] {
             // The stops lie at 20 + 60 * 0.1 = 26 and 20 + 60 * 0.2 = 32, and the points just
             // outside that range.
             return square().bg(Gradient{90, red, blue, 0.1f, 0.2f});
         },
         {{{22, 50}, red}, {{35, 50}, blue}}},
        {"an outer shadow is cut out",
         [] { return square().shadow({.color = red, .dx = 5, .spread = 2}); },
         {{{85, 50}, red}, {{50, 50}, black}, {{18, 50}, black}}},
        {"an inset shadow lies on the background",
         [] { return square().bg(blue).shadow({.color = red, .spread = 5, .inset = true}); },
         {{{22, 50}, red}, {{50, 50}, blue}}},
        {"a blurred shadow fades with its box",
         [] { return square().opacity(0.5f).shadow({.color = red, .blur = 4, .spread = 10}); },
         {{{15, 50}, rgb(0x800000)}, {{2, 2}, black}, {{21, 21}, black}}},
        {"a border on one side", [] { return square().border(0, 3, 0, 0, red); }, {{{78, 50}, red}, {{21, 50}, black}}},
        {"one round corner", [] { return square().bg(red).radius(0, 20, 0, 0); }, {{{78, 21}, black}, {{21, 21}, red}}},
        {"opacities of parent and child multiply",
         [] { return square().opacity(0.5f).child(div().full().opacity(0.4f).bg(red)); },
         {{{50, 50}, rgb(0x330000)}}},
        {"children overflow", [] { return square().child(div().absolute().inset(-10).bg(red)); }, {{{15, 50}, red}}},
        {"a clip cuts overflowing children",
         [] { return square().clip().radius(20).child(div().absolute().inset(-10).bg(red)); },
         {{{15, 50}, black}, {{21, 21}, black}, {{50, 50}, red}}},
        {"an image with Fit::Contain",
         [] { return pictured(image(picture(two_tone(40, 20)), Fit::Contain)); },
         {{{25, 30}, black}, {{25, 50}, red}}},
        {"an image with Fit::Cover",
         [] { return pictured(image(picture(two_tone(40, 20)), Fit::Cover)); },
         {{{25, 21}, red}, {{75, 78}, blue}, {{15, 50}, black}}},
        {"the neighbours of an atlas cell don't bleed in",
         [] {
             // The cell is the red half, enlarged 30 times. Smoothing across its right edge would
             // mix blue into the pixel at 79.
             return pictured(image(picture(two_tone(4, 2)).cell({0, 0, 2, 2})));
         },
         {{{79, 50}, red}}},
        {"an image with Tone::Grey",
         [] { return pictured(image(picture(two_tone(4, 2)), Fit::Stretch, Tone::Grey)); },
         {{{21, 50}, rgb(0x353535)}}},
        {"a nine-patch keeps its borders",
         [] {
             // The last border is the left one. Its 4 red columns cover 20 to 24 unscaled, and the
             // blue begins right there; simple stretching would put the change at 50.
             return pictured(nine_patch(picture(two_tone(8, 8)), {1, 1, 1, 4}));
         },
         {{{23, 50}, red}, {{24, 50}, blue}}},
        {"a stroke has butt caps",
         [] {
             // The stroke covers y from 45 to 55. A square cap would reach 5 further to the left
             // and colour the pixel at 19.
             return canvas([](Painter& painter, Rect) { painter.stroke({{20, 50}, {80, 50}}, 10, red); }).cover();
         },
         {{{20, 46}, red}, {{19, 50}, black}}},
        {"a clip ends with its element",
         [] {
             return div()
                 .cover()
                 .child(canvas([](Painter& painter, Rect) {
                            // If this clip stayed in force for the next sibling, the red square
                            // would vanish.
                            painter.clip({0, 0, 1, 1});
                        }).cover())
                 .child(square().bg(red));
         },
         {{{50, 50}, red}}},
    };
    for (auto const& [name, build, expected] : cases) {
        TestWindow window([build = build](Window&) { return div().child(build()); }, 100, 100);
        for (auto const& [point, color] : expected)
            EXPECT_EQ(window.pixel(point), color) << name << " at " << point.x << "," << point.y;
    }
}

TEST(Pictures, DecodingRefusesDamagedUnsupportedAndTooLargeFiles)
{
    for (char const* path :
         {"images/products/wc3/portraits/p001.png", "images/products/scr/avatars/avatar_zerg_queen.jpg"}) {
        SCOPED_TRACE(path);
        Bytes const file = must(read_asset(path));
        // Taken from the file itself, to test both sides of the limit: exactly this many pixels
        // pass, and one fewer allowed is refused.
        size_t const pixel_count = must(decode_pixels(file)).rgba.size() / 4;
        EXPECT_TRUE(decode_pixels(file, pixel_count));
        EXPECT_EQ(error_text(decode_pixels(file, pixel_count - 1)), "the picture has too many pixels");
        // Enough bytes to recognise the format, so the error is about damage and not about the
        // kind of file.
        EXPECT_EQ(error_text(decode_pixels(ByteView(file).first(40))), "the picture is damaged");
        EXPECT_TRUE(picture_file(file, 10).failed());
    }
    EXPECT_EQ(error_text(decode_pixels(as_bytes("GIF89a"))), "the picture is neither a PNG nor a JPEG file");
    // Four pixels need 16 bytes, so this is one too few.
    EXPECT_TRUE(picture({2, 2, Bytes(15)}).failed());
}

TEST(Pictures, ShrinkingTakesEveryPixelIntoAccount)
{
    Pixels stripes{64, 1};
    for (int x = 0; x < stripes.width; ++x)
        append_big_endian(stripes.rgba, (x % 8 == 0 ? red : black).rgba);
    // Each half has 4 red pixels among 32, an average of 255 / 8, about 32. Reading only a few
    // pixels near each target could give anything from 0 to 255.
    EXPECT_NEAR(must(resample(stripes, 2, 1)).rgba[0], 255 / 8, 2);
    EXPECT_FALSE(resample(stripes, 0, 1));
}

TEST(Pictures, ReturnTheirMemoryToTheSystemWhenDropped)
{
    auto const resident_pages = [] {
        auto const columns = must(files::read_text("/proc/self/statm"));
        // The second column counts resident pages. stol() skips the space in front and stops at
        // the one behind.
        return std::stol(columns.substr(columns.find(' ')));
    };
    auto const before = resident_pages();
    // Like the frames of an animation, none of which is large by itself.
    Pixels const frame = two_tone(120, 90);
    // Each frame has 120 * 90 * 4 = 43200 bytes, so 500 of them take over 21 million, enough to
    // stand out from other changes in the process's memory.
    std::vector<Image> frames;
    while (frames.size() < 500)
        frames.push_back(picture(frame));
    auto const held = resident_pages() - before;
    // The newest picture stays. It can hold the end of the heap in place, so that trimming the
    // heap there wouldn't return the memory of the others.
    frames.erase(frames.begin(), frames.end() - 1);
    EXPECT_LT(resident_pages() - before, held / 3);
}

TEST(Assets, NothingOutsideTheResourcesFolderIsRead)
{
    TemporaryFolder const folder;
    // The second folder's name begins with that of the first, so comparing paths as plain text
    // would take it for a part of the resources.
    for (char const* file : {"resources/inside", "resources-private/secret"})
        must(files::replace(folder / file, as_bytes("x")));
    // The link itself is inside the folder, so only its resolved target gives it away.
    std::filesystem::create_symlink(folder / "resources-private/secret", folder / "resources/link");
    set_resources_folder(folder / "resources");

    EXPECT_TRUE(read_asset("inside"));
    EXPECT_FALSE(read_asset("missing"));
    // Three ways out: climbing with dots, following a link and naming an absolute path.
    for (std::string const& path :
         {"../resources-private/secret"s, "link"s, (folder / "resources-private/secret").string()})
        EXPECT_EQ(error_text(read_asset(path)), path + " lies outside the resources folder");
    set_resources_folder(folders::resources());
}

TEST(Assets, LargePicturesAreDroppedAWhileAfterTheyWereLastShown)
{
    constexpr auto background = "images/backgrounds/ice-moon.png", icon = "images/icons/channel.png";
    bool shown = true;
    TestWindow window(
        [&](Window&) { return shown ? div().child(image(asset(background))).child(image(asset(icon))) : div(); }, 50,
        50);
    // Weak pointers watch the pictures without keeping them alive.
    std::weak_ptr const large = asset(background).picture, small = asset(icon).picture;
    Color const first_look = window.pixel({25, 25});
    // The frame comes before the wait, so the new state is in effect for the whole time.
    auto const show_for = [&](bool visible, Duration time) {
        shown = visible;
        window.frame();
        window.advance(time);
    };

    // Two seconds out of sight are too short for dropping, and being shown again must stop the
    // countdown: the picture survives the minute that follows.
    show_for(false, 2s);
    show_for(true, 1min);
    EXPECT_FALSE(large.expired());
    // After a whole minute out of sight the background goes, but the small icon stays.
    show_for(false, 1min);
    EXPECT_TRUE(large.expired());
    EXPECT_FALSE(small.expired());
    show_for(true, 0s);
    EXPECT_EQ(window.pixel({25, 25}), first_look);
}

TEST(Assets, LargePicturesAreKeptOnlyAtTheSizeShownAndDecodedAgainForAnother)
{
    // This handle keeps the picture object alive throughout; what changes is which pixels it
    // holds.
    Image const background = asset("images/backgrounds/torch-hall.png");
    float width = 900;
    TestWindow window([&](Window&) { return div().child(image(background).fixed().w(width)); }, 600, 300);
    auto const look_at = [&](float shown_width) {
        width = shown_width;
        window.frame();
        std::vector<Color> row;
        for (float x = 0; x < 200; x += 10)
            row.push_back(window.pixel({x, 100}));
        return row;
    };
    // The initialisers run in order, so the window shows a width of 700 afterwards.
    auto const wide = look_at(900), narrow = look_at(700);
    for (int frame = 0; frame < 5; ++frame)
        window.frame();

    window.advance(1min);
    EXPECT_EQ(look_at(700), narrow);
    look_at(200);
    // The full-size pixels are gone by now, so the last look can match the first only if the file
    // is decoded again.
    EXPECT_FALSE(background.picture->has_all_pixels());
    EXPECT_EQ(look_at(900), wide);
}

} // namespace
} // namespace toolkit
