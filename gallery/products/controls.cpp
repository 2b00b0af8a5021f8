/*
 * Shows the controls of each product. The buttons go through a contact sheet, where a script moves
 * and presses a real pointer and takes a still of each reaction. Fields, checkboxes and list rows
 * instead receive their state or progress as arguments, so one plain page can show several moments
 * side by side.
 */
#include "ui/products/controls.h"
#include "gallery/products/contact_sheet.h"
#include "ui/patterns/list_rows.h"
#include "ui/products/bars.h"
#include "ui/products/buttons.h"
#include "ui/products/chrome_images.h"

#include <fmt/core.h>

namespace gallery {
namespace {

using namespace toolkit;
using namespace ui;

// The name is both part of the button's id and the caption of its first still.
struct NamedVariant {
    char const* name;
    ButtonVariant variant;
};

constexpr NamedVariant button_variants[] = {
    {"primary", {}},
    {"secondary", {.rank = ButtonRank::Secondary}},
    {"alarm", {.alarm = true}},
    {"secondary alarm", {.rank = ButtonRank::Secondary, .alarm = true}},
    {"disabled", {.disabled = true}},
    {"secondary disabled", {.rank = ButtonRank::Secondary, .disabled = true}},
};

Element buttons(Window&)
{
    auto const page = stage().gap(32);
    for (auto const product : all_products) {
        auto const row = div().row().gap(32);
        // The script looks the button up by this same pair of name and product index.
        for (auto const& [name, variant] : button_variants)
            row.child(modal_action_button({name, index_of(product)}, product, "RECONNECT", variant).size(136, 36));
        page.child(row);
    }
    return page;
}

void try_every_button(TestWindow& window, Camera& camera)
{
    // Going through the products inside each variant puts the same variant of all products next to
    // each other on the sheet.
    for (auto const& [name, variant] : button_variants) {
        for (auto const product : all_products) {
            auto const button = window.bounds({name, index_of(product)});
            // A negative inset adds 14 on each side, so a button of 136 × 36 gives a still of 164
            // × 64. Two such margins make 28, less than the gap of 32 between buttons, so no
            // neighbour gets into the picture.
            camera.shoot(window, button.inset(-14), name);
            window.move(button.center());
            camera.shoot(window, button.inset(-14), "hovered");
            window.press(button.center());
            camera.shoot(window, button.inset(-14), "pressed");
            // The button is released before the pointer leaves, and the pointer then rests in the
            // corner, where the page's padding keeps it off every button. The next button thus
            // starts without a hover or a press.
            window.release(button.center());
            window.move({});
        }
    }
}

Element field(ProductKind product, bool focused)
{
    // The focus is only an argument here, so two fields can look focused at once without holding
    // the keyboard focus.
    auto const box = div().row().items(Align::Center).gap(8).size(260, 38).pad_x(12).font_size(13).color(rgb(0xd6e0f0));
    if (product == ProductKind::Remastered)
        box.child(scr_prompt_glyph({.focused = focused}));
    return captioned(input_frame(box.child("good luck, have fun"), product, focused), focused ? "focused" : "idle");
}

Element controls_of(ProductKind product)
{
    auto const row = div()
                         .id({"controls", index_of(product)})
                         .row()
                         .gap(32)
                         .items(Align::End)
                         .child(field(product, false))
                         .child(field(product, true));
    // The box counts as checked as soon as the progress is above 0, so 0.4 and 0.7 show it on its
    // way to checked. Times ten, the values become the ids 0, 4, 7 and 10.
    for (float const progress : {0.0f, 0.4f, 0.7f, 1.0f})
        row.child(captioned(settings_checkbox_row(product, progress > 0, progress), fmt::format("{}", progress))
                      .id({"box", uint64_t(progress * 10)}));
    return row;
}

Element moving_rows(RowPhase phase, std::string_view caption)
{
    auto const row = [](char const* name) {
        return div().full().row().items(Align::Center).pad_x(12).bg(rgb(0x101c2c)).font_size(13).child(name);
    };
    // Only the middle row is in motion, stopped at 0.4; the resting rows around it show how much
    // room it takes at that moment.
    return captioned(div()
                         .w(240)
                         .child(animated_list_row(row("Marrow"), {}))
                         .child(animated_list_row(row("Quillfeather"), {.phase = phase, .progress = 0.4f}))
                         .child(animated_list_row(row("Tobin"), {})),
                     caption);
}

Element controls(Window&)
{
    auto const page = stage().gap(24);
    for (auto const product : all_products)
        page.child(controls_of(product));
    // The controls that do not vary by product follow once, below the rows for each product.
    return page.children({
        captioned(div().row().gap(24).child(scr_prompt_glyph({.muted = true})).child(scr_prompt_glyph({.alert = true})),
                  "muted and alert prompts"),
        captioned(top_bar(chrome_images().top_nav_background), "top bar"),
        captioned(wc3_title_bar_base()
                      .row()
                      .items(Align::Center)
                      .gap(8)
                      .pad_x(14)
                      .font_size(13)
                      .child(indicator_dot())
                      .child(pane_caption("Clan hall")),
                  "Reforged title bar"),
        div()
            .row()
            .gap(32)
            .items(Align::Start)
            .child(moving_rows(RowPhase::Entering, "entering"))
            .child(moving_rows(RowPhase::Leaving, "leaving")),
    });
}

// The width holds nine stills in a line: 9 × 164 plus eight gaps of 8 and the padding of 40 make
// 1580. With three products, that is one variant in its three states per line.
Exhibit const buttons_page{contact_sheet(
    "product-buttons", {1584, 580}, [] { return buttons; }, try_every_button)};
Exhibit const controls_page{{.name = "product-controls", .size = {900, 700}, .make_view = [] { return controls; }}};

} // namespace
} // namespace gallery
