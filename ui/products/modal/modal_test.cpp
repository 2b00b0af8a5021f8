/*
 * Checks how the modal moves and which clicks it blocks, by drawing it in a test window with a
 * clock that the tests advance. The transition tests share `Specimen`, which reads the panel's
 * opacity from one pixel and its position from its bounds. Stage and panel are tested together,
 * since each blocks the pointer for a different area.
 */
#include "ui/products/modal/modal.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui::modal {
namespace {

using namespace toolkit;
using enum ProductKind;
using enum Passage;

constexpr Size panel_size{200, 100};

/// A red panel in transition on a black background, so that the red of a pixel gives the panel's opacity.
struct Specimen {
    // The top byte of the pixel is its red. Over black, a red of 128 means an opacity of about
    // 0.5. The point stays on the panel while it slides: at -26 the panel covers y from -26 to 74,
    // and at 14 from 14 to 114.
    float opacity() { return (window.pixel({20, 50}).rgba >> 24) / 255.0f; }

    // Declared before the window, whose builder reads it through `this`, so it is initialised
    // first. A test may change it, and the next frame is built from the new values. The captured
    // pointer also means that a specimen must stay where it was made.
    Style style;
    TestWindow window{[this](Window&) {
                          auto const panel = div().id("panel").size(panel_size.w, panel_size.h).bg(rgb(0xff0000));
                          return div().bg(rgb(0x000000)).child(transition(panel, style));
                      },
                      240, 140};
};

TEST(ModalTransition, FlickersOrSlidesInTheStyleOfItsGame)
{
    struct Moment {
        ProductKind product;
        Passage passage;
        Duration at;
        // `top` is the panel's vertical offset in pixels, and stays 0 for transitions that do not
        // slide.
        float opacity, top = 0;
    };
    constexpr Moment moments[] = {
        {StarCraft2, Opening, 40ms, 0},
        {StarCraft2, Opening, 234ms, 0.74f},
        {StarCraft2, Opening, 251ms, 0.36f},
        {StarCraft2, Opening, 450ms, 1},
        {StarCraft2, Closing, 0ms, 1},
        {StarCraft2, Closing, 200ms, 0},
        {Remastered, Opening, 60ms, 0},
        {Remastered, Opening, 100ms, 1},
        {Remastered, Opening, 150ms, 0.25f},
        {Remastered, Closing, 79ms, 0.3f},
        {Remastered, Closing, 81ms, 0.9f},
        {Remastered, Closing, closing_time, 0},
        {Warcraft3, Opening, 0ms, 0, -26},
        {Warcraft3, Opening, 231ms, 1, 3},
        {Warcraft3, Opening, 420ms, 1},
        {Warcraft3, Closing, 0ms, 1},
        {Warcraft3, Closing, closing_time, 0, 14},
    };
    for (auto const& moment : moments) {
        SCOPED_TRACE(testing::Message() << display_name(moment.product)
                                        << (moment.passage == Opening ? " opening " : " closing ") << moment.at / 1ms);
        // A new specimen for each moment, so that `at` counts from the start of the transition and
        // not from the moment before.
        Specimen modal{{.product = moment.product, .size = panel_size, .passage = moment.passage}};
        modal.window.advance(moment.at);
        // The blue scan rectangle may lie over the panel, and takes up to 18 % of its red.
        float const veiled = moment.product == StarCraft2 ? 0.18f * moment.opacity : 0;
        EXPECT_LE(modal.opacity(), moment.opacity + 0.01f);
        // Just the lower bound allows for the veil, as it can take red away but not add any. For
        // an opacity of 0.74 the veil is 0.133, and readings from about 0.597 to 0.75 pass.
        EXPECT_GE(modal.opacity(), moment.opacity - 0.01f - veiled);
        EXPECT_NEAR(modal.window.bounds("panel").y, moment.top, 0.1);
    }
}

TEST(ModalTransition, ScanRectangleUnfoldsFoldsAndRestartsForAnAlarm)
{
    Specimen modal{{.size = panel_size}};
    auto const scan_after = [&window = modal.window](Duration time) {
        // Draws a frame with the current style before time moves, so that a change of style starts
        // its transition first and the whole of `time` counts towards it.
        window.frame();
        window.advance(time);
        return window.bounds("shared-modal-scan");
    };
    // Centred on the panel's middle at (100, 50): 86 + 14 and 49 + 1. Unfolded, the rectangle
    // stands out by 8 pixels on each side, hence 216 by 116.
    EXPECT_EQ(scan_after(40ms), (Rect{86, 49, 28, 2}));
    EXPECT_EQ(scan_after(1s), (Rect{-8, -8, 216, 116}));
    // A finished transition must stop asking for frames.
    EXPECT_FALSE(modal.window.wants_frame());

    // A width of 28 again shows that the change of dressing started the unfolding anew; otherwise
    // it would still be 216.
    modal.style.dressing = Dressing::Alarm;
    EXPECT_EQ(scan_after(40ms).w, 28);
    modal.style.passage = Closing;
    EXPECT_EQ(scan_after(160ms), (Rect{-10, 49, 220, 2}));
}

TEST(ModalTransition, ReducedMotionOnlyFades)
{
    for (auto const product : all_products) {
        Specimen modal{{.product = product, .size = panel_size, .reduced_motion = true}};
        modal.window.advance(75ms);
        // Half faded at 75 ms in each game, with no slide and no scan rectangle.
        EXPECT_NEAR(modal.opacity(), 0.5, 0.01);
        EXPECT_EQ(modal.window.bounds("panel").y, 0);
        EXPECT_FALSE(modal.window.has("shared-modal-scan"));
    }
}

TEST(ModalStage, ClicksReachNothingBehindThePanelOrTheStage)
{
    ModalTextureCache textures;
    std::string heard;
    // The window's builder and listeners hold pointers to the cache and the string, so both are
    // declared before the window and outlive it.
    TestWindow window([textures = &textures, heard = &heard](Window&) {
        Style const style{.size = panel_size};
        return div()
            .child(div().id("page").cover().on_click([heard] { *heard += "page "; }))
            .child(stage(panel(style, *textures).id("panel"), style).id("stage").on_click([heard] {
                *heard += "stage ";
            }));
    });
    EXPECT_EQ(window.bounds("panel").center(), window.window().viewport().center());
    // The click on the panel must leave no trace, neither from the stage nor from the page. The
    // second click lands beside the panel and is heard by the stage alone, so the expected text
    // has a single entry.
    window.click("panel");
    window.click(Point{5, 5});
    EXPECT_EQ(heard, "stage ");
}

} // namespace
} // namespace ui::modal
