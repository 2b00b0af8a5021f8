/*
 * Opens three dialogs in one client and checks, at three window sizes, that the panel starts below
 * the top bar. An open dialog is resized along with the window, so its size must be chosen anew at
 * each render.
 */
#include "app/shell/dialogs/modal_layer.h"

#include "app/root/preview.h"
#include "app/state/overlays.h"
#include "app/testing/scripted_reforged.h"
#include "ui/products/bars.h"

#include <gtest/gtest.h>

namespace app {
namespace {

TEST(ModalLayer, EveryDialogLeavesTheTitleBarFree)
{
    ScriptedReforged client;
    auto& window = client.window();
    std::pair<char const*, void (*)(OmbrivantelView&)> const dialogs[] = {
        {"settings-modal", overlays::open_settings},
        {"wc3-clan-modal", [](auto& view) { overlays::open_overlay(view, ShellOverlay::ClanHall); }},
        {"update-modal", offer_sample_update},
    };
    for (auto const& [panel, open] : dialogs) {
        open(client.view());
        for (toolkit::Size const size : {toolkit::Size{860, 540}, {1000, 650}, {1180, 780}}) {
            window.resize(size.w, size.h);
            // Lets the opening animation and the new layout settle before the panel is measured.
            window.advance(1s);
            EXPECT_GE(window.bounds(panel).y, ui::top_bar_height) << panel << " at " << size.w;
        }
    }
}

} // namespace
} // namespace app
