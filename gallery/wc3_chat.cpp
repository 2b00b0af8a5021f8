#include "app/testing/staged_reforged.h"
#include "gallery/in_game.h"
#include "gallery/page.h"

namespace gallery {
namespace {

using namespace toolkit;
using namespace app::staged_reforged;

constexpr Size smallest{860, 540};
constexpr std::size_t lightest_background = 8;

/// Waits until the window has appeared, then clicks an element and types.
std::function<void(TestWindow&)> click_and_type(char const* id, char const* typed = "")
{
    return [=](TestWindow& window) {
        window.advance(2s);
        window.click(id);
        window.type(typed);
        window.advance(2s);
    };
}

void stage_no_connection(app::StagedChat& chat)
{
    chat.view().active_product = ProductKind::Warcraft3;
}

Exhibit const pages[] = {
    Exhibit{{.name = "wc3-chat",
             .make_view = staged(stage_sample_chat),
             .pose = click_and_type("wc3-composer", "lobby is up")}},
    Exhibit{{"wc3-chat-small", smallest, staged(stage_crowded_chat), click_and_type("wc3-roster-header", "ash")}},
    Exhibit{{.name = "wc3-chat-account",
             .make_view = staged(stage_crowded_chat, lightest_background),
             .pose = click_and_type("wc3-account-plaque")}},
    Exhibit{{"wc3-chat-offline", smallest, staged(stage_no_connection), click_and_type("wc3-composer")}},
    Exhibit{
        {.name = "wc3-clan-hall", .make_view = staged(stage_sample_chat), .pose = click_and_type("wc3-clan-toggle")}},
    Exhibit{{"wc3-clan-hall-small", smallest, staged(stage_sample_chat), click_and_type("wc3-clan-toggle")}},
};

} // namespace
} // namespace gallery
