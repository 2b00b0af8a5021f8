#include "app/shell/settings/pages.h"

#include "app/preferences/chat_backgrounds.h"
#include "app/sessions/live_switch.h"
#include "system/strings.h"
#include "toolkit/application.h"
#include "ui/products/controls.h"
#include "ui/products/modal/contents.h"
#include "ui/products/release_notes/style.h"

namespace app::settings_pages {

using namespace toolkit;
namespace modal = ui::modal;

namespace {

struct SwitchRow {
    Setting setting;
    std::string_view id;
    std::size_t id_number = 0;
    std::size_t hover_id;
    Help help;
};

constexpr SwitchRow timestamps_row{
    .setting = Setting::Timestamps,
    .id = "settings-chat-row",
    .hover_id = 0,
    .help = {"Show timestamps", "Shows the time before each chat line."},
};
constexpr SwitchRow join_leave_row{
    .setting = Setting::JoinLeaveNotifications,
    .id = "settings-chat-row",
    .id_number = 1,
    .hover_id = 1,
    .help = {"Join / leave notifications", "Shows a line when people enter or leave."},
};
constexpr SwitchRow live_row{
    .setting = Setting::LiveUplink,
    .id = "settings-live-row",
    .hover_id = 4,
    .help = {"Enable Live",
             "Publishes all your channels, private ones and the party too. Anyone who has the link can read them."},
};

constexpr std::size_t first_tile_hover_id = 10;
constexpr float row_height = 44;

/// When the pointer moves to the next element, that element's enter event may come before this one's leave event.
Element offering_help(Element element, Settings& settings, std::size_t hover_id)
{
    return element.cursor(Cursor::Hand).on_hover([hovered = &settings.hovered_setting, hover_id](bool inside) {
        if (inside)
            *hovered = hover_id;
        else if (*hovered == hover_id)
            hovered->reset();
    });
}

Element section(ProductKind style, std::string_view title)
{
    auto const rule = ui::ReleaseNotesStyle::of(style).table_rule;
    auto const heading = div().fixed().pad(0, 0, 8, 0).border(0, 0, 1, 0, rule);
    return div().fixed().col().child(heading.child(modal::headline(style, title).font_size(15)));
}

Image thumbnail(ChatBackground const& scene)
{
    return asset(strings::replace_all(scene.image_path, "/backgrounds/", "/backgrounds/thumbnails/"));
}

Element background_tile(OmbrivantelView& view, ProductKind game, std::size_t row)
{
    auto const& colors = ui::ReleaseNotesStyle::of(view.dialog_product());
    auto const& scene = chat_background_table[row];
    bool const chosen = view.settings.chat_backgrounds[index_of(game)] == row;

    auto const name = div().flex1().row().center().font_size(11.5f).nowrap().child(scene.name);
    auto const tile = div().id({"settings-background", row}).size(152, 112).col().bg(colors.code_background);
    return offering_help(tile, view.settings, first_tile_hover_id + row)
        .border(2, chosen ? colors.accent_color : colors.code_border)
        .color(chosen ? colors.strong_color : colors.muted_color)
        .hover([lit = colors.strong_color](Refinement look) { look.color(lit); })
        .on_click([view = &view, game, row] { view->settings.choose_chat_background(game, row, view->preferences); })
        .child(image(thumbnail(scene), Fit::Cover).size(148, 84))
        .child(name);
}

void toggle(OmbrivantelView& view, Setting setting)
{
    if (setting == Setting::LiveUplink)
        toggle_live_link(view);
    else
        (void)view.settings.toggle(setting, view.preferences, view.now());
}

Element switch_row(OmbrivantelView& view, SwitchRow const& row)
{
    constexpr float faintest_tick = 0.01f;
    auto const style = view.dialog_product();
    float const knob = view.settings.knob_position(row.setting, view.frame_instant);

    auto const line = div().id({row.id, row.id_number}).h(row_height).fixed().row().items(Align::Center).pad_x(12);
    return offering_help(line, view.settings, row.hover_id)
        .hover([ground = ui::ReleaseNotesStyle::of(style).table_rule.fade(0.3f)](Refinement look) { look.bg(ground); })
        .on_click([view = &view, setting = row.setting] { toggle(*view, setting); })
        .child(div().w(32).fixed().row().child(ui::settings_checkbox_row(style, knob > faintest_tick, knob)))
        .child(row.help.title);
}

std::string why_no_link(OmbrivantelView const& view)
{
    if (!view.settings.live_uplink_enabled)
        return "Switch on Live to get a link.";
    return view.live_link->status_text().value_or("Waiting for your Live link…");
}

void copy_live_link(LiveLinkShared const& link)
{
    if (auto const url = link.link_url())
        toolkit::write_clipboard(*url);
}

Element live_link_row(OmbrivantelView const& view)
{
    auto const style = view.dialog_product();
    auto const& colors = ui::ReleaseNotesStyle::of(style);
    auto const url = view.live_link->link_url();

    auto const words =
        text(url ? *url : why_no_link(view)).ellipsis().color(url ? colors.code_color : colors.muted_color);
    auto const field = modal::box(style).id("live-link").flex1().min_w(0).col().justify(Justify::Center).pad_x(12);
    auto const copy = modal::button("live-copy", style, "COPY", {.disabled = !url},
                                    [link = view.live_link.get()] { copy_live_link(*link); });
    auto const row = div().fixed().row().gap(12).margin_top(6).child(field.child(words)).child(copy.w(104));

    auto const problem = view.settings.live_uplink_enabled && url ? view.live_link->status_text() : std::nullopt;
    if (!problem)
        return row;
    return div().fixed().col().gap(6).child(row).child(modal::side_note(style, *problem).id("live-problem"));
}

} // namespace

Element backgrounds(OmbrivantelView& view, ProductKind game)
{
    auto const grid = div().id("settings-background-grid").row().wrap().gap(12).margin_top(14);
    for (std::size_t row = 0; row < chat_background_table.size(); ++row)
        grid.child(background_tile(view, game, row));
    return section(view.dialog_product(), "Chat background").child(grid);
}

Element chat_and_live(OmbrivantelView& view)
{
    auto const style = view.dialog_product();
    return div().col().gap(24).children({
        section(style, "Chat").child(switch_row(view, timestamps_row)).child(switch_row(view, join_leave_row)),
        section(style, "Live").child(switch_row(view, live_row)).child(live_link_row(view)),
    });
}

Help help_for(std::size_t hover_id)
{
    for (auto const& row : {timestamps_row, join_leave_row, live_row})
        if (row.hover_id == hover_id)
            return row.help;
    return {chat_background_table[hover_id - first_tile_hover_id].name, "Shown behind the chat of this game."};
}

} // namespace app::settings_pages
