/*
 * Registers gallery pages that show the client's dialogs, first over a running game for each
 * product, then over the games list. A scene pairs a name with a plain function that puts the view
 * into the wanted state; that function runs when the page's view is made, and the pose afterwards
 * lets time pass and may hover an element. Registration happens during static initialisation,
 * through the constant at the end. Pages go in twice, in two window sizes, so names must stay
 * unique with and without the "-small" ending.
 */
#include "app/root/preview.h"
#include "app/sessions/update_check.h"
#include "app/state/overlays.h"
#include "app/testing/staged_chat.h"
#include "gallery/in_game.h"
#include "gallery/page.h"
#include "system/strings.h"

#include <fmt/core.h>

namespace gallery {
namespace {

using namespace toolkit;
using namespace app;

void open_account_menu(OmbrivantelView& view)
{
    overlays::open_overlay(view, ShellOverlay::AccountMenu);
}

void open_switches(OmbrivantelView& view)
{
    overlays::open_settings(view);
    // The page number follows from the product count, so it moves along when a product is added.
    view.settings.show_page(all_products.size());
    view.settings.live_uplink_enabled = true;
    view.settings.show_join_leave_notifications = false;
    view.live_link->set_link_url("https://live.example.org/f/7c1e9a40b2d84f3e");
    view.live_link->set_status_text("HTTP 503");
}

void lose_connection(OmbrivantelView& view)
{
    view.active_session().status.error = "The connection to Battle.net was lost.";
}

void connect_halfway(OmbrivantelView& view)
{
    auto& status = view.active_session().status;
    status.enter_stage(ConnectionStage::Game);
    // The shown progress is set equal to its target after the stage is entered, so no gap is left
    // to animate and the picture does not depend on timing.
    status.progress_shown = status.progress_target;
    status.set_modal_open(true);
}

void fail_to_connect(OmbrivantelView& view)
{
    // Starts from the halfway state, so the error appears on an attempt in progress;
    // `lose_connection` sets nothing but the error.
    connect_halfway(view);
    view.active_session().status.error = "Battle.net did not answer the sign-in within 30 seconds.";
}

void download_update(OmbrivantelView& view)
{
    // The offer comes first, because the download event is read into the dialog status that the
    // offer has prepared.
    offer_sample_update(view);
    read_update_event(view.update_dialog.status, R"({"kind":"downloading","progress":0.42})");
}

// Copied into the lambdas that make the views, which run long after the loops below have ended.
// The name only refers to its text, so it has to be a literal. Without `hovered` the pose leaves
// the pointer alone.
struct Scene {
    std::string_view name;
    void (*open)(OmbrivantelView&);
    std::optional<Id> hovered;
};

Scene const scenes[] = {
    {"account", open_account_menu},
    {"backgrounds", overlays::open_settings, Id{"settings-background", 4}},
    {"switches", open_switches, "settings-live-row"},
    {"notice", request_update_check},
    {"disconnected", lose_connection},
    {"connecting", connect_halfway},
    {"failed", fail_to_connect},
    {"update", offer_sample_update},
    {"download", download_update},
};

View on_games_list(void (*open)(OmbrivantelView&))
{
    // The returned closure shares ownership of the chat, which keeps the sample state alive for as
    // long as the view is drawn. The dialog is opened last, on top of a list that is already
    // shown.
    auto const chat = std::make_shared<StagedChat>();
    chat->view().games.owned_codes = {"S2", "S1", "W3"};
    overlays::show_games_list(chat->view());
    open(chat->view());
    return [chat](Window& window) { return chat->render(window); };
}

/// Waits until the dialog is open, then hovers the given element.
std::function<void(TestWindow&)> settled(std::optional<Id> hovered = {})
{
    return [hovered](TestWindow& window) {
        // The long wait lets the element reach its final place before the pointer goes there; the
        // short one gives the hover effect time to show.
        window.advance(2s);
        if (hovered)
            window.hover(*hovered);
        window.advance(200ms);
    };
}

/// Adds the page in the window's usual size, and a page named "…-small" in its smallest size.
void exhibit_in_both_sizes(Page page)
{
    // Registering takes a copy, so the same object can be renamed and resized for the second page.
    Exhibit{page};
    page.name += "-small";
    page.size = {860, 540};
    Exhibit{page};
}

bool exhibit_dialogs()
{
    // With three products, the nine scenes make 9 × 3 × 2 = 54 pages.
    for (auto const& scene : scenes)
        for (auto const product : all_products)
            exhibit_in_both_sizes(
                {.name = fmt::format("dialog-{}-{}", scene.name, strings::ascii_lower(program_code(product))),
                 .make_view = [product, scene] { return in_game(product, scene.open); },
                 .pose = settled(scene.hovered)});

    // These pages belong to no product, so three scenes make six pages.
    for (auto const& scene : {Scene{"settings", overlays::open_settings}, Scene{"notice", request_update_check},
                              Scene{"update", offer_sample_update}})
        exhibit_in_both_sizes({.name = fmt::format("games-list-{}", scene.name),
                               .make_view = [scene] { return on_games_list(scene.open); },
                               .pose = settled()});
    return true;
}

// The value means nothing; a constant needs an initialiser, and that is what calls the function.
bool const exhibited = exhibit_dialogs();

} // namespace
} // namespace gallery
