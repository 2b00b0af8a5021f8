/*
 * Drives the protocol viewer through a test window over a store of staged traffic, and checks what
 * a user would see: text, bounds and pixels. Time passes only when a test advances it, so delays,
 * slides and the rate of redrawing can be checked exactly. After adding records, a test calls
 * `take_in` before it looks at the window.
 */
#include "app/protocol_viewer/viewer_window.h"

#include "app/protocol_viewer/testing/staged_traffic.h"
#include "app/protocol_viewer/view/palette.h"
#include "core/inspect/inspect.h"
#include "toolkit/testing/test_window.h"
#include "ui/foundation/text_input_actions.h"

#include <gmock/gmock.h>

namespace app::protocol_viewer {
namespace {

using namespace toolkit;
using testing::HasSubstr;
using testing::StartsWith;

// These must equal the fills the view gives to selected and hovered bits, since `first_bits`
// recognises the marks by comparing pixels.
constexpr Color selected_bit = rgb(0x145b80), hovered_bit = rgb(0x0f3f58);

struct ViewerWindow : testing::Test, StagedTraffic {
    ViewerWindow() { ui::text_input::default_key_bindings(); }

    // Redrawing for new records happens at most ten times a second, so 100 ms is long enough for
    // them to show.
    void take_in() { window.advance(100ms); }

    void pull(Id splitter, float dx, float dy)
    {
        auto const from = window.bounds(splitter).center();
        window.drag(from, {from.x + dx, from.y + dy});
    }

    /// A point in the cell of a bit of the first row, above the digit.
    Point on_bit(int bit) const
    {
        auto const row = window.bounds("protocol-bits");
        // Cells are 8 wide, so bit 6 is met at 6 × 8 + 4 = 52, the middle of its cell. Going 3
        // down clears the edge, and the pixel there is the fill.
        return {row.x + 8 * static_cast<float>(bit) + 4, row.y + 3};
    }

    /// How the first sixteen bits are marked: "S" for selected, "h" for a bit of the hovered field, "." for neither.
    std::string first_bits()
    {
        std::string marks;
        for (int bit = 0; bit < 16; ++bit) {
            auto const fill = window.pixel(on_bit(bit));
            marks += fill == selected_bit ? 'S' : fill == hovered_bit ? 'h' : '.';
        }
        return marks;
    }

    std::pair<float, float> side_widths() const
    {
        return {window.bounds("protocol-record-pane").w, window.bounds("protocol-field-pane").w};
    }

    std::string range() const { return window.read("protocol-selected-range"); }

    TestDesktop desktop;
    // Declared before `window`, whose view function counts into it.
    int frames = 0;
    TestWindow window{[this, view = protocol_viewer_view(store)](Window& drawn) { return ++frames, view(drawn); }, 1360,
                      820};
};

TEST_F(ViewerWindow, FieldsHighlightTheirBitsAndAClickedBitSelectsItsField)
{
    // With the lowest bit first, these digits are the bytes 0x5b and 0x15. Bits 0 to 5 hold 27 and
    // bits 7 to 10 hold 10.
    EXPECT_THAT(window.read("protocol-bits"), StartsWith("1 1 0 1 1 0 1 0 1 0 1 0 1 0 0 0"));
    // Byte rows are identified by their first byte. Sixteen fit in a row here, so 32 is the third
    // row, and its two bytes make the record 34 bytes long.
    EXPECT_EQ(window.read({"protocol-bytes", 32}), "68 04");
    EXPECT_EQ(window.read({"protocol-characters", 32}), "h ·");
    window.click_text("service_slot");
    EXPECT_EQ(range(), "Selected range | bits [7, 11) · 4 bits");
    window.move(window.text_bounds("command_id").center());
    // Bit 6 lies between the two fields, [0, 6) and [7, 11), and so has neither mark.
    EXPECT_EQ(first_bits(), "hhhhhh.SSSS.....");
    // The tooltip waits before it opens, and this passes the delay.
    window.advance(600ms);
    EXPECT_THAT(window.read("tooltip"), StartsWith("route.command_id | Command number"));

    window.click(on_bit(6));
    // The pointer still rests on bit 6, yet the pixel reads as selected, because pointing at a bit
    // leaves its fill alone. The hovered marks are gone, since the pointer has left `command_id`.
    EXPECT_EQ(first_bits(), "......S.........");
}

TEST_F(ViewerWindow, KeysGoToTheHoveredPaneAndItsSearchBox)
{
    window.hover("protocol-field-viewport");
    window.key("right");
    EXPECT_THAT(range(), HasSubstr("[0, 6)"));
    // Left puts the caret before the `t`, so the `o` makes `slot`. End leaves the caret after the
    // `o`, and shift-home then selects back to the start, which copies `slo`.
    window.type("slt");
    window.key("left");
    window.type("o");
    window.key("end");
    window.key("shift-home");
    window.key("ctrl-c");
    EXPECT_EQ(desktop.clipboard, "slo") << "Left moves the caret in a search, and End never does";
    EXPECT_THAT(window.read("protocol-field-filter-focus"), HasSubstr("INCOMING | 2 / "));
    EXPECT_THAT(range(), HasSubstr("[7, 11)"));

    window.hover("protocol-record-viewport");
    window.type("outgoing");
    EXPECT_EQ(window.read("protocol-record-filter-focus"), "Records | 3 | · | 0 shown");
    // Escape drops the filter, so End can reach the last record again. Its 251 bits fill 31 bytes
    // and three bits of the 32nd.
    window.key("escape");
    window.key("end");
    EXPECT_EQ(window.read("protocol-record-filter-focus"), "Records | 3");
    EXPECT_TRUE(window.shows("32 bytes · 251 logical bits"));
    // The field search keeps its text while the pointer is over the records, and the next typing
    // goes to the record search.
    EXPECT_EQ(window.read("protocol-field-search"), "slot");
    window.type("chat");
    EXPECT_EQ(window.read("protocol-record-search"), "chat");
}

TEST_F(ViewerWindow, TheOpenRecordStaysOpenWhileAFilterIsSet)
{
    http_request("/found");
    take_in();
    window.hover("protocol-record-viewport");
    // Narrows the list, opens the first record left in it and lets another arrive. The returned
    // header shows whether the opened record is still the one on display.
    auto const opened_after = [this](auto narrow) {
        narrow();
        window.click({"protocol-record", 0});
        native_join();
        take_in();
        return window.read("protocol-field-filter-focus");
    };
    EXPECT_THAT(opened_after([this] { window.type("found"); }), HasSubstr("GET /found"));
    window.key("escape");
    EXPECT_THAT(opened_after([this] { window.click_text("HTTP"); }), HasSubstr("GET /found"));
    // A second click on the service lifts its filter, and from then on a new record may take the
    // place of the open one.
    window.click_text("HTTP");
    window.click({"protocol-record", 2});
    http_request("/newest");
    take_in();
    EXPECT_THAT(window.read("protocol-field-filter-focus"), HasSubstr("GET /newest")) << "without a filter";
}

TEST_F(ViewerWindow, FoldedAndFilteredRowsSlideAway)
{
    mixture(4);
    take_in();
    window.click({"protocol-field-toggle", 0});
    window.click({"protocol-service", 0});
    // At 120 ms the rows are still sliding and must exist; at 250 ms in all they must be gone, and
    // no further frame may be wanted.
    window.advance(120ms);
    EXPECT_TRUE(window.has({"protocol-field", 1}));
    EXPECT_TRUE(window.has({"protocol-record", 3}));
    window.advance(130ms);
    EXPECT_FALSE(window.has({"protocol-field", 1}));
    EXPECT_FALSE(window.has({"protocol-record", 3}));
    EXPECT_THAT(window.read({"protocol-record", 1}), StartsWith("← 02 | 200 OK"));
    EXPECT_FALSE(window.wants_frame());
}

TEST_F(ViewerWindow, PausesAndClears)
{
    window.click("protocol-capture-clear");
    EXPECT_TRUE(window.shows("Waiting for native traffic"));
    window.click("protocol-capture-toggle");
    // This request arrives during the pause and must not turn up after resuming. The next one is
    // numbered 01, as the first since the clearing.
    http_request("/lost");
    take_in();
    EXPECT_TRUE(window.shows("Capture paused"));
    window.click_text("Resume");
    http_request("/seen");
    take_in();
    EXPECT_THAT(window.read("protocol-record-scroll"), StartsWith("→ 01 | GET /seen | HTTP"));
}

TEST_F(ViewerWindow, RedrawsOnlyForNewRecordsAndAtMostTenTimesASecond)
{
    // The second window shows that new records cause frames in the viewer alone.
    int other_frames = 0;
    TestWindow const other([&other_frames](Window&) { return ++other_frames, div(); });
    // Lets the frames of opening pass before the counters are set to zero.
    desktop.advance(2s);
    frames = other_frames = 0;
    desktop.advance(3s);
    // This must not cause a frame, as nothing new can be shown for it.
    unreadable();
    desktop.advance(1s);
    EXPECT_EQ(frames, 0);

    native_join();
    desktop.settle();
    EXPECT_EQ(frames, 1) << "the first record after a quiet time shows at once";
    // The 200 records come 5 ms apart and so span one second. That allows ten frames, one for
    // every 100 ms, and with the frame before them the count is 11.
    for (int record = 0; record < 200; ++record) {
        native_join();
        desktop.advance(5ms);
    }
    EXPECT_EQ(frames, 11);
    EXPECT_EQ(window.read("protocol-record-filter-focus"), "Records | 201");
    EXPECT_EQ(other_frames, 0);
}

TEST_F(ViewerWindow, CanCloseBeforeNewRecordsAreShown)
{
    TestWindow const other([](Window&) { return div(); });
    // The record arrives after the window has closed, so a refresh would meet a handle whose
    // window is gone.
    window.window().close();
    native_join();
    desktop.advance(1s);
    EXPECT_FALSE(window.is_open());
}

TEST_F(ViewerWindow, SplittersKeepTheirLimitsAndADoubleClickResetsThem)
{
    pull("record-splitter", 2000, 0);
    EXPECT_EQ(side_widths(), std::pair(480.f, 500.f));
    // The middle column limits this pull: 1360 − 480 − 506 leaves 374 for it and the splitters. At
    // the smaller size 1020 − 306 − 340 leaves the same 374.
    pull("field-splitter", -300, 0);
    EXPECT_EQ(side_widths(), std::pair(480.f, 506.f));
    window.resize(1020, 620);
    EXPECT_EQ(side_widths(), std::pair(306.f, 340.f));
    window.resize(1360, 820);
    window.click("record-splitter", 2);
    window.click("field-splitter", 2);
    EXPECT_EQ(side_widths(), std::pair(300.f, 500.f));

    // Each drag starts from the height the last one left: the first stops at the limit of 560, 60
    // less gives 500, and the last stops at the lower limit of 118.
    for (auto const& [dy, height] : {std::pair(900.f, 560.f), {-60.f, 500.f}, {-900.f, 118.f}}) {
        pull("protocol-bitstream-splitter", 0, dy);
        window.move({600, 700});
        EXPECT_EQ(window.bounds("protocol-bit-viewport").h, height);
    }
    window.click("protocol-bitstream-splitter", 2);
    // The reset returns to the height of the content: 34 bytes at seven tiles to a row need five
    // rows of 51, with 24 added.
    EXPECT_EQ(window.bounds("protocol-bit-viewport").h, 5 * 51 + 24);
}

TEST_F(ViewerWindow, RowsFitTheColumnAndTheEndOfALargeRecordScrollsIntoView)
{
    bgs_response(64 * 1024);
    take_in();
    auto const last_field =
        inspect::opened(inspect::inspected_records_since({}, store).back()).fields.back().start_bit / 8;
    // The last two numbers are the bytes in a row of bits and in a row of bytes at that window
    // size.
    for (auto const& [width, height, tiles, bytes] : {std::tuple(1360.f, 820.f, 7u, 16u), {1020.f, 620.f, 4u, 8u}}) {
        window.resize(width, height);
        window.hover("protocol-field-viewport");
        window.key("home");
        EXPECT_LE(window.bounds({"protocol-characters", 0}).right(), window.bounds("protocol-byte-scroll").right());
        window.key("end");
        // Dividing and multiplying again rounds down to the first byte of a row, which is the
        // row's id: with seven tiles, byte 100 is in row 98.
        EXPECT_TRUE(window.has({"protocol-bits", last_field / tiles * tiles}));
        EXPECT_TRUE(window.has({"protocol-bytes", last_field / bytes * bytes}));
        EXPECT_LE(window.bounds("protocol-byte-scroll").bottom(), height);
        // With 64 KiB in the record, this bound holds only if rows out of view get no elements.
        EXPECT_LT(window.counts().nodes, 1000);
    }
}

TEST_F(ViewerWindow, LongTextsFromAPeerStayWithinTheirRows)
{
    std::string const endless(30'000, 'x');
    store.push(inspect::HttpCapture{.method = "GET",
                                    .target = "/" + endless,
                                    .headers = {{"Content-Type", "application/json"}},
                                    .body = to_bytes("{\r\n\"" + endless + "\":\n\"" + endless + "\"}"),
                                    .status = 200});
    // An empty capture must show as well, with a size of zero.
    store.push(inspect::BgsCapture{});
    take_in();
    EXPECT_TRUE(window.shows("0 bytes · 0 logical bits"));
    window.click({"protocol-record", 0});
    window.hover("protocol-field-viewport");
    window.key("end");
    window.move(window.text_bounds("within").center());
    window.advance(1s);
    EXPECT_LT(window.bounds("tooltip").h, 200);
    EXPECT_LT(window.read().size(), 5000u);
    // The body has a line break after the brace, but in its row both parts must stand at one
    // height.
    EXPECT_EQ(window.text_bounds("{").y, window.text_bounds("\"xx").y);
}

TEST(ServiceColour, IsFixedForKnownServicesAndDerivedFromOtherLabels)
{
    // Labels are matched with their case: `Chat` has a colour of its own, while `chat` gets a
    // derived one, here the same as that of `HTTP`.
    constexpr std::pair<char const*, std::uint32_t> cases[] = {
        {"Chat", 0x5fd1d0}, {"chat", 0x62b7e8}, {"HTTP", 0x62b7e8}, {"Party", 0xa594e6}, {"Native", 0x7aa7e8}};
    for (auto const& [label, colour] : cases)
        EXPECT_EQ(palette::service_colour(label), rgb(colour)) << label;
}

} // namespace
} // namespace app::protocol_viewer
