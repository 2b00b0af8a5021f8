#include "app/testing/staged_remastered.h"
#include "gallery/in_game.h"
#include "gallery/page.h"

namespace gallery {
namespace {

using namespace toolkit;
using namespace app;

constexpr Size smallest{860, 540};

void let_it_appear(TestWindow& window)
{
    window.advance(2s);
}

void write_a_line(TestWindow& window)
{
    let_it_appear(window);
    window.click("scr-composer");
    window.type("lobby is up");
}

void select_and_filter(TestWindow& window)
{
    let_it_appear(window);
    window.drag(window.text_bounds("watch the ramp").center(), window.text_bounds("Sunday").center());
    window.hover("scr-roster-header");
    window.type("ash");
    window.key("down");
    let_it_appear(window);
}

void open_the_account_card(TestWindow& window)
{
    let_it_appear(window);
    window.click("scr-account");
    let_it_appear(window);
}

constexpr auto sample_chat = staged_remastered::stage_sample_chat;
constexpr std::size_t lightest_background = 8;

Exhibit const chat{{.name = "scr-chat", .make_view = staged(sample_chat), .pose = write_a_line}};
Exhibit const small{
    {.name = "scr-chat-small", .size = smallest, .make_view = staged(sample_chat), .pose = select_and_filter}};
Exhibit const account{
    {.name = "scr-chat-account", .make_view = staged(sample_chat, lightest_background), .pose = open_the_account_card}};
Exhibit const empty{
    {.name = "scr-chat-empty", .size = smallest, .make_view = staged(staged_remastered::enter), .pose = let_it_appear}};

} // namespace
} // namespace gallery
