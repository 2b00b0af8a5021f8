#include "picture_decoder/decode_apart.h"

#include "system/testing/results.h"

#include <gmock/gmock.h>

#include <future>
#include <sys/resource.h>

namespace picture_decoder {
namespace {

constexpr Extent extent{240, 240};

/// A JPEG file that the system's image library would decode forever.
Bytes endless_jpeg()
{
    auto file = hex("ffd8ffdb004300");
    append(file, Bytes(64, 1));
    append(file, hex("ffc9000b080008000301011100ffda0008010100003f00"));
    return file;
}

void append_png_chunk(Bytes& file, Bytes const& type_and_content)
{
    std::uint32_t check = ~0u;
    for (auto const byte : type_and_content) {
        check ^= byte;
        for (int bit = 0; bit < 8; ++bit)
            check = check >> 1 ^ (check & 1 ? 0xedb88320 : 0);
    }
    append_big_endian(file, static_cast<std::uint32_t>(type_and_content.size() - 4));
    append(file, type_and_content);
    append_big_endian(file, ~check);
}

/// A PNG file with one pixel, after 200 compressed comments of 4 MB each.
Bytes swelling_png()
{
    auto comment = to_bytes(std::string_view("zTXtComment\0\0", 13));
    append(comment, hex("78daedc1010d000000c2a0acef5fc21e0e28"));
    append(comment, Bytes(3875));
    append(comment, hex("e0dd0091d9c3f0"));

    auto file = hex("89504e470d0a1a0a");
    append_png_chunk(file, hex("49484452 00000001 00000001 0800000000"));
    for (int count = 0; count < 200; ++count)
        append_png_chunk(file, comment);
    append_png_chunk(file, hex("49444154 789c636000000002 0001"));
    append_png_chunk(file, hex("49454e44"));
    return file;
}

TEST(DecodeApart, ReturnsAScaledPictureOrAnError)
{
    auto const reel = must(decode_apart(must(toolkit::read_asset("images/backgrounds/deep-nebula.png")), extent));
    ASSERT_EQ(reel.size(), 1u);
    EXPECT_EQ(std::pair(reel[0].pixels.width, reel[0].pixels.height), std::pair(240, 150));
    EXPECT_EQ(error_text(decode_apart(as_bytes("<html>"), extent)), "the picture is neither a PNG nor a JPEG file");
}

TEST(DecodeApart, LimitsMemoryAndProcessorTime)
{
    (void)decode_apart(swelling_png(), extent);
    rusage swelling{};
    getrusage(RUSAGE_CHILDREN, &swelling);
#ifdef __SANITIZE_ADDRESS__
    constexpr long most_mebibytes = 256 * 9 / 8 + 64; // The sanitizer takes another eighth, and a fixed amount.
#else
    constexpr long most_mebibytes = 256;
#endif
    EXPECT_GT(swelling.ru_maxrss / 1024, 100) << "the file needs too little memory to test the limit";
    EXPECT_LE(swelling.ru_maxrss / 1024, most_mebibytes);

    EXPECT_THAT(error_text(decode_apart(endless_jpeg(), extent)), testing::HasSubstr("too much for its decoder"));
    rusage both{};
    getrusage(RUSAGE_CHILDREN, &both);
    EXPECT_LE(both.ru_utime.tv_sec - swelling.ru_utime.tv_sec, 6);
}

TEST(DecodeApart, StopRequestEndsTheDecoderAtOnce)
{
    auto const seconds_of_children = [] {
        rusage usage{};
        getrusage(RUSAGE_CHILDREN, &usage);
        return usage.ru_utime.tv_sec;
    };
    auto const before = seconds_of_children();
    std::stop_source stop;
    auto decoding =
        std::async(std::launch::async, [&] { return decode_apart(endless_jpeg(), extent, stop.get_token()); });
    EXPECT_EQ(decoding.wait_for(200ms), std::future_status::timeout);
    stop.request_stop();
    EXPECT_FALSE(decoding.get());
    EXPECT_LT(seconds_of_children() - before, 4);
}

TEST(Reel, RefusesInvalidFrames)
{
    for (auto const* const written : {"", "01000000 01000000 00000000 ffffff", "f1000000 00000000 00000000",
                                      "ffffffff ffffffff 00000000 ffffffff", "01000000 01000000 00000000 ffffffff 00"})
        EXPECT_FALSE(read_reel(hex(written), extent)) << written;
    EXPECT_GT(must(read_reel(hex("01000000 01000000 00000000 ffffffff"), extent))[0].shown_for, 0s);
}

} // namespace
} // namespace picture_decoder
