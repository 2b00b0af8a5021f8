#include "gallery/products/contact_sheet.h"
#include "ui/products/buttons.h"
#include "ui/products/modal/modal.h"

#include <fmt/core.h>

namespace gallery {
namespace {

using namespace toolkit;
using namespace ui;

constexpr Color body_color = rgb(0xc4ccd8);

Element heading(ProductKind product, Dressing dressing, ModalTextureCache& textures)
{
    if (dressing == Dressing::Normal)
        return modal::title(product, "BATTLE.NET CONNECTION");
    auto const column = div()
                            .col()
                            .gap(8)
                            .items(Align::Center)
                            .child(modal::alarm_caption(product, "UPLINK LOST"))
                            .child(modal::alarm_title(product, "DISCONNECTED"));
    if (product == ProductKind::Warcraft3)
        column.child(modal::wc3_alarm_rules());
    if (product == ProductKind::StarCraft2)
        column.child(modal::sc2_alarm_stripes(360, textures));
    return column;
}

Element sample_dialog(modal::Style const& style, ModalTextureCache& textures)
{
    bool const alarm = style.dressing == Dressing::Alarm;
    auto const button = [product = style.product, alarm](char const* label, ButtonRank rank) {
        return modal_action_button(label, product, label, {.rank = rank, .alarm = alarm}).size(150, 36);
    };
    return modal::panel(style, textures)
        .justify(Justify::Between)
        .items(Align::Center)
        .pad(32)
        .children({
            heading(style.product, style.dressing, textures),
            text(alarm ? "The connection to Battle.net was lost." : "Reaching the chat service.")
                .font_size(14)
                .color(body_color),
            div()
                .row()
                .gap(14)
                .child(button("QUIT", ButtonRank::Secondary))
                .child(button("RECONNECT", ButtonRank::Primary)),
            modal::close_glyph(style.product),
        });
}

View all_dressings()
{
    return [textures = ModalTextureCache()](Window&) mutable {
        auto const page = stage().gap(28).center();
        for (auto const product : all_products) {
            auto const row = div().id({"product", index_of(product)}).row().gap(40);
            for (auto const dressing : {Dressing::Normal, Dressing::Alarm})
                row.child(sample_dialog({.product = product, .size = {540, 250}, .dressing = dressing}, textures));
            page.child(row);
        }
        return page;
    };
}

/// Keys 1 to 3 open a game's modal and any other key closes it.
View opening_and_closing()
{
    struct State {
        ModalTextureCache textures;
        modal::Style style{.size = {200, 130}, .passage = modal::Passage::Closing};
    };
    return [state = std::make_shared<State>()](Window&) {
        auto const& style = state->style;
        auto const panel = modal::panel(style, state->textures).center().child(modal::title(style.product, "HELLO"));
        return stage().child(modal::stage(panel, style)).on_key([state](Event const& event) {
            bool const opens = event.key == "1" || event.key == "2" || event.key == "3";
            state->style.passage = opens ? modal::Passage::Opening : modal::Passage::Closing;
            if (opens)
                state->style.product = all_products[event.key[0] - '1'];
        });
    };
}

void film(TestWindow& window, Camera& camera, std::string_view passage, std::initializer_list<Duration> moments)
{
    auto const middle = window.window().viewport().center();
    auto const start = window.window().now();
    for (auto const moment : moments) {
        window.advance(start + moment - window.window().now());
        camera.shoot(window, {middle.x - 120, middle.y - 95, 240, 190},
                     fmt::format("{}, {} ms", passage, moment / 1ms));
    }
}

void film_every_transition(TestWindow& window, Camera& camera)
{
    for (auto const* key : {"1", "2", "3"}) {
        window.key(key);
        film(window, camera, "opening", {40ms, 150ms, 234ms, 450ms});
        window.key("escape");
        film(window, camera, "closing", {80ms, 160ms, 200ms});
    }
}

Exhibit const dressings_page{{.name = "product-modals", .size = {1200, 880}, .make_view = all_dressings}};
Exhibit const motion_page{
    contact_sheet("product-modal-motion", {1768, 700}, opening_and_closing, film_every_transition)};

} // namespace
} // namespace gallery
