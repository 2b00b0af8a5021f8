/*
 * Tests the buttons by their pixels: `try_button` draws one in a test window, takes the pointer
 * through rest, hover and press, and returns the colours seen at each step for the tests to
 * compare.
 */
#include "ui/products/buttons.h"

#include "toolkit/testing/test_window.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using namespace toolkit;

/// The colours of a button's edge and ground over black, at rest, hovered and pressed.
struct Trial {
    std::array<Color, 3> edge, ground;
    Cursor cursor;
};

Trial try_button(ProductKind product, ButtonVariant variant)
{
    TestWindow window(
        [=](Window&) {
            // Black behind the button gives translucent colours a known result, and lets `rgb(0)`
            // mean that nothing was painted.
            return div().bg(rgb(0)).child(modal_action_button("button", product, "OK", variant).size(120, 40));
        },
        200, 80);
    Trial trial;
    // Samples the middle of the left edge, and a point inside that is clear of the centred label.
    auto const note = [&trial, &window](int step) {
        trial.edge[step] = window.pixel({0, 20});
        trial.ground[step] = window.pixel({25, 25});
    };
    // Outside the 120 by 40 button, so the first sample shows it at rest.
    window.move({190, 70});
    note(0);
    window.hover("button");
    note(1);
    window.press({60, 20});
    note(2);
    // Read while the button is still held down.
    trial.cursor = window.cursor();
    return trial;
}

TEST(Buttons, ChangeColoursOnHoverAndPressUnlessDisabled)
{
    for (auto const product : all_products) {
        SCOPED_TRACE(display_name(product));
        auto const enabled = try_button(product, {});
        EXPECT_EQ(enabled.cursor, Cursor::Hand);
        EXPECT_NE(enabled.ground[0], enabled.ground[1]);
        EXPECT_NE(enabled.ground[1], enabled.ground[2]);
        EXPECT_NE(try_button(product, {.alarm = true}).edge[0], enabled.edge[0]);

        auto const disabled = try_button(product, {.alarm = true, .disabled = true});
        EXPECT_EQ(disabled.cursor, Cursor::Arrow);
        EXPECT_EQ(disabled.ground, (std::array{rgb(0), rgb(0), rgb(0)}));
        // Compares a pressed alarm button with a calm one at rest, which covers the pointer and
        // `alarm` in one check.
        EXPECT_EQ(disabled.edge[2], try_button(product, {.disabled = true}).edge[0]);
    }
}

TEST(Buttons, SecondaryRemasteredButtonHasNoFrameUntilPressed)
{
    auto const trial = try_button(ProductKind::Remastered, {.rank = ButtonRank::Secondary});
    EXPECT_EQ(trial.edge, (std::array{rgb(0), rgb(0), rgb(0xc93a2c)}));
    // When pressed, edge and ground are the same colour, so it is the fill that reaches the edge
    // and not a border.
    EXPECT_EQ(trial.ground, trial.edge);
}

} // namespace
} // namespace ui
