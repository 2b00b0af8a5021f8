/*
 * Checks the frame decoder against small GIF and WebP files held as hex strings. `frames_of` turns
 * each decoded frame, and a final error, into a string, so that one list comparison covers pixels,
 * durations, order and failure. The tests cover complete pictures, the pixel limit and early stop,
 * and then files with a changed byte or a missing end.
 */
#include "toolkit/picture_frames.h"

#include "system/testing/results.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace toolkit {
namespace {

using testing::ElementsAreArray;

// Four frames: two red pixels; a blue pixel on the right, removed afterwards; a green pixel on the left, cleared
// afterwards; a transparent pixel on the right.
Bytes const moving_gif = hex("47494638396102000100f00000ff000000000021f904040500000021ff0b4e45545343415045322e30030100"
                             "00002c0000000002000100000202040a0021f9040c000000002c0100000001000100800000ff000000020244"
                             "010021f90408140000002c00000000010001008000ff00000000020244010021f90405140000002c01000000"
                             "010001008000000000000002024401003b");
Bytes const interlaced_gif = hex("47494638396101000500f20400000000ff000000ff000000ffffffff00000000000000000021f9040000"
                                 "0000002c000000000100050040030418304209003b");
Bytes const moving_webp = hex("524946468400000057454250565038580a00000002000000010000000000414e494d06000000ffffffff00"
                              "00414e4d4628000000000000000000010000000000320000025650384c0f0000002f010000000710fd8ffe"
                              "0722a2ff0100414e4d4628000000000000000000010000000000c80000005650384c0f0000002f01000000"
                              "0710d1fffe0722a2ff0100");
Bytes const still_webp = hex("524946461c000000574542505650384c0f0000002f010000000710fd8ffe0722a2ff0100");

// Refers to `moving_gif`; a change to the bytes before that position must adjust it.
constexpr size_t gif_patch_width_at = 51;

/// Each frame as its pixels and its milliseconds, and then the error if there is one.
std::vector<std::string> frames_of(ByteView file, size_t max_pixels = 5, size_t wanted = 9)
{
    // The default limit of 5 just admits the largest sample, which has five pixels. The default of
    // 9 wanted frames is more than any sample holds, so the sink doesn't end the decoding early
    // unless a test passes a smaller number.
    std::vector<std::string> frames;
    auto const decoded = decode_frames(file, max_pixels, [&](PictureFrame const& frame) {
        frames.push_back(fmt::format("{} {}", to_hex(frame.pixels.rgba), frame.shown_for / 1ms));
        return frames.size() < wanted;
    });
    if (!decoded)
        frames.push_back(decoded.error().text);
    return frames;
}

TEST(PictureFrames, AreWholePicturesInOrder)
{
    // Every pixel is eight hex digits, RGBA. In the third frame the right pixel is red again
    // because the blue one was removed; in the fourth the left one is 00000000 because the green
    // one was cleared, and the transparent pixel lets the red show through.
    EXPECT_THAT(frames_of(moving_gif), ElementsAreArray({"ff0000ffff0000ff 50", "ff0000ff0000ffff 100",
                                                         "00ff00ffff0000ff 200", "00000000ff0000ff 200"}));
    // A lone frame is expected to last 100 ms, here and for the still WebP below.
    EXPECT_THAT(frames_of(interlaced_gif), ElementsAreArray({"ff0000ff00ff00ff0000ffffffffffff000000ff 100"}));
    EXPECT_THAT(frames_of(moving_webp), ElementsAreArray({"ff0000ffff0000ff 50", "0000ffff0000ffff 200"}));
    EXPECT_THAT(frames_of(still_webp), ElementsAreArray({"ff0000ffff0000ff 100"}));
}

TEST(PictureFrames, StayWithinTheLimits)
{
    for (auto const& file : {moving_gif, moving_webp}) {
        // The error is the sole entry, so the two-pixel picture was refused before any frame
        // reached the sink.
        EXPECT_THAT(frames_of(file, 1), ElementsAreArray({"the picture has too many pixels"}));
        // A limit equal to the picture's size is accepted, and stopping after one frame adds no
        // error.
        EXPECT_THAT(frames_of(file, 2, 1), ElementsAreArray({"ff0000ffff0000ff 50"}));
    }

    auto overhanging = moving_gif;
    // GIF stores a width in two bytes, the low one first. Setting the high one makes the patch at
    // least 65280 pixels wide, far beyond a picture of two.
    overhanging.at(gif_patch_width_at + 1) = 0xff;
    EXPECT_THAT(frames_of(overhanging), ElementsAreArray({"the picture is damaged"}));
}

TEST(PictureFrames, ADamagedFileGivesAFrameOrAnError)
{
    // Inverts each byte in turn and also cuts the file off before it; position 0 tests an empty
    // file. An empty list would mean success without a frame. The pixels aren't compared, since a
    // changed byte may still yield a valid picture.
    for (auto const& file : {moving_gif, moving_webp}) {
        for (size_t position = 0; position < file.size(); ++position) {
            auto garbled = file;
            garbled[position] ^= 0xff;
            EXPECT_FALSE(frames_of(garbled).empty()) << position;
            EXPECT_FALSE(frames_of(ByteView(file).first(position)).empty()) << position;
        }
    }
}

} // namespace
} // namespace toolkit
