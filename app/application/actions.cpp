/*
 * Ties action names to their handlers at two levels: those of the application, which need no
 * window, and those of the main window, which work on its view. Menus and key bindings refer to an
 * action by name, so they don't depend on where its handler is installed. A dock number becomes an
 * action through the same list that begins the application menu, which keeps the two in step.
 */
#include "app/application/actions.h"

#include "app/protocol_viewer/viewer_window.h"
#include "app/sessions/update_check.h"
#include "app/state/overlays.h"
#include "toolkit/application.h"
#include "toolkit/window.h"
#include "ui/foundation/text_input_actions.h"

namespace app {
namespace {

constexpr std::string_view come_to_front = "ombrivantel::Activate";

constexpr auto about_text = "Ombrivantel " OMBRIVANTEL_VERSION "\n\n"
                            "Battle.net chat for StarCraft II, StarCraft: Remastered, and Warcraft III: Reforged.";

toolkit::MenuItem item(std::string_view label, std::string_view action)
{
    return {std::string(label), std::string(action)};
}

/// The desktop entry refers to these items by their position.
std::vector<toolkit::MenuItem> dock_items()
{
    // New items belong at the end. A change of order would make existing desktop entries perform
    // other actions: 0 is About and 3 is the protocol viewer.
    return {item("About Ombrivantel", action::about), item("Check for Updates…", action::check_for_updates),
            item("Settings…", action::open_settings), item("Protocol Viewer…", action::open_protocol_viewer)};
}

toolkit::Menu application_menu()
{
    auto items = dock_items();
    // Quit is added here and not in `dock_items`, so no dock number reaches it: 4 is already past
    // the last item.
    items.insert(items.end(), {{}, item("Quit Ombrivantel", action::quit)});
    return {"Ombrivantel", std::move(items)};
}

toolkit::Menu edit_menu()
{
    using namespace ui::text_input;
    return {"Edit",
            {item("Undo", undo_action),
             item("Redo", redo_action),
             {},
             item("Cut", cut_action),
             item("Copy", copy_action),
             item("Paste", paste_action),
             item("Select All", select_all_action)}};
}

} // namespace

void install_application_actions()
{
    ui::text_input::default_key_bindings();
    toolkit::bind_key("ctrl-,", action::open_settings);
    toolkit::bind_key("ctrl-q", action::quit);

    toolkit::on_action(action::about, [] { toolkit::show_message("About Ombrivantel", about_text); });
    toolkit::on_action(action::open_protocol_viewer, open_protocol_viewer_window);
    toolkit::on_action(action::quit, toolkit::quit);

    toolkit::set_menus({application_menu(), edit_menu()});
}

void install_window_actions(toolkit::Window& window, OmbrivantelView& view)
{
    // These handlers keep references, so `view` must live as long as the window's handlers do.
    window.on_action(action::check_for_updates, [&view] { request_update_check(view); });
    window.on_action(action::open_settings, [&view] { overlays::open_settings(view); });
    window.on_action(come_to_front, [&window] { window.activate(); });
}

void perform_dock_action(std::uint64_t number)
{
    toolkit::perform(come_to_front);
    if (auto const items = dock_items(); number < items.size())
        toolkit::perform(items[number].action);
}

} // namespace app
