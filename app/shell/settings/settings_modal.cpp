#include "app/shell/settings/settings_modal.h"

#include "app/shell/dialogs/modal_layer.h"
#include "app/shell/settings/pages.h"
#include "app/state/overlays.h"
#include "ui/foundation/easing.h"
#include "ui/foundation/scrollbar.h"
#include "ui/products/popup.h"

namespace app {

using namespace toolkit;
namespace modal = ui::modal;

namespace {

constexpr std::array<std::string_view, 4> page_labels{"STARCRAFT II", "REMASTERED", "WARCRAFT III", "CHAT & LIVE"};

constexpr float navigation_width = 200;
constexpr float help_height = 120;
constexpr float page_slide = 12;
constexpr float scrollbar_room = 12;

Element page_button(OmbrivantelView& view, std::size_t page)
{
    auto const rank = page == view.settings.settings_page ? ui::ButtonRank::Primary : ui::ButtonRank::Secondary;
    return modal::button({"settings-page", page}, view.dialog_product(), page_labels[page], {.rank = rank},
                         [view = &view, page] { view->settings.turn_to_page(page, view->now()); })
        .w(navigation_width);
}

Element help_panel(ProductKind style, settings_pages::Help help)
{
    // The tooltip's blue would be out of place in the frames of the other games.
    auto const panel = style == ProductKind::StarCraft2 ? ui::tooltip_panel(navigation_width, help_height)
                                                        : modal::box(style).size(navigation_width, help_height);
    panel.id("settings-help").col().gap(4).pad(14);
    panel.child(modal::headline(style, help.title)).child(modal::side_note(style, help.sentence).line_height(16));
    return ui::tooltip_open_animation(panel, "settings-tooltip-open");
}

Element navigation(OmbrivantelView& view)
{
    auto const column = div().w(navigation_width).fixed().col().gap(8);
    for (std::size_t page = 0; page < page_labels.size(); ++page)
        column.child(page_button(view, page));
    if (auto const hovered = view.settings.hovered_setting)
        column.child(div().flex1()).child(help_panel(view.dialog_product(), settings_pages::help_for(*hovered)));
    return column;
}

Element page_content(OmbrivantelView& view)
{
    auto const page = view.settings.settings_page;
    auto const content = page < all_products.size() ? settings_pages::backgrounds(view, all_products[page])
                                                    : settings_pages::chat_and_live(view);
    if (auto const changed_at = view.settings.settings_page_changed_at) {
        float const shown = ui::eased_progress(*changed_at, view.frame_instant, Settings::page_change_time);
        content.opacity(shown).left(view.switches.reduced_motion ? 0 : page_slide * (1 - shown));
    }
    return content;
}

Element scrolling_page(OmbrivantelView& view)
{
    auto const& offset = view.settings.settings_scroll;
    auto const page = div().id("settings-scroll").flex1().min_w(0).pad(0, scrollbar_room, 0, 0).scroll(offset);
    return ui::attach_scrollbar(page.child(page_content(view)), offset,
                                ui::ScrollbarStyle::for_product(view.dialog_product()));
}

} // namespace

Element render_settings_modal(OmbrivantelView& view, Window& window)
{
    auto const product = view.dialog_product();
    auto const body = modal::body(product).row().gap(24).items(Align::Stretch);
    return dialogs::modal_layer(view, window,
                                {.cover_id = "settings-dismiss",
                                 .panel_id = "settings-modal",
                                 .size = dialogs::size_to_fit(window, {944, 620}),
                                 .closing = view.shell_overlay.closing(),
                                 .title = modal::title(product, "SETTINGS"),
                                 .body = body.child(navigation(view)).child(scrolling_page(view)),
                                 .close_id = "settings-close",
                                 .lets_through = true});
}

} // namespace app
