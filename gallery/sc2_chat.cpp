#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/actions/transcript.h"
#include "app/testing/staged_chat.h"
#include "gallery/page.h"
#include "ui/products/bars.h"
#include "ui/products/tabs/channel_tabs.h"

namespace gallery {
namespace {

using namespace toolkit;
using namespace app;
using namespace sc2::chat;

constexpr Size smallest_window{860, 540};

/// The client after a sample conversation in the channel General, and the events that `go_on` adds.
std::function<View()> sample_chat(void (*go_on)(StagedChat&) = nullptr)
{
    return [go_on]() -> View {
        auto const chat = std::make_shared<StagedChat>();
        chat->stage_sample_chat();
        if (go_on)
            go_on(*chat);
        return [chat](Window& window) { return chat->render(window); };
    };
}

void open_six_tabs(StagedChat& chat)
{
    chat.join(ConversationKey::Private{"Mapmakers"}, 4, StagedChat::crowd(5));
    chat.join(ConversationKey::Private{"The long long way round the map"}, 5, StagedChat::crowd(3));
}

void show_every_kind_of_row(StagedChat& chat)
{
    constexpr uint8_t small_channel = 2;
    auto const people = StagedChat::crowd(40);
    chat.join(ConversationKey::Party{}, party_slot, {people[0], people[3], people[7]});
    select_tab(chat.view(), 2);
    auto& channel = *chat.view().sc2_ui->selected_channel();

    for (size_t const position : {1, 4, 5})
        chat.hear(MemberJoined{people[position], small_channel});
    toggle_membership_entry(chat.view(), channel.tab_id, channel.transcript.entries.size() - 1);
    for (size_t const position : {21, 22})
        chat.hear(MemberLeft{.member = people[position], .channel_slot = small_channel});
    for (size_t const position : {11, 12, 13})
        chat.hear(MemberJoined{people[position], small_channel});
    chat.hear(Message{"ready when you are", people[3], party_slot});
    chat.hear(Message{"same build as last time?", people[3], party_slot});
    chat.hear(Message{"selling a slightly used command centre, see www.example.org/market.", people[8], small_channel});
    append_notice(chat.view(), "You can be in 6 channels at once. Close one to join another.");
    chat.hear(PartyInvitation{"Otterby", 4});

    auto const& members = chat.view().sc2_ui->tabs.open.front().members;
    push_transcript_entry(
        chat.view(), channel,
        TranscriptEntry::Digest{.joined = {&members[30], &members[38]}, .left = {&members[50], &members[53]}});
    toggle_digest(chat.view(), channel.tab_id, channel.transcript.entries.size() - 1);
}

void type_a_line(TestWindow& window)
{
    window.advance(2s);
    window.click("composer");
    window.type("on my way, save me a seat");
}

void rest_on(TestWindow& window, Id id)
{
    window.advance(2s);
    window.hover(id);
    window.advance(800ms);
}

void point_at_a_friend(TestWindow& window)
{
    rest_on(window, {"roster-user", 5});
    window.click({"roster-user", 4});
    rest_on(window, {"roster-user", 5});
}

void filter_the_roster(TestWindow& window)
{
    rest_on(window, "roster-header");
    window.type("o");
    rest_on(window, "roster-scroll");
    rest_on(window, "roster-header");
}

void drag_a_tab(TestWindow& window)
{
    window.advance(2s);
    window.drag(window.text_bounds("five minutes").center(), window.text_bounds("old ones").center());
    auto const grip = window.text_bounds("GENERAL").center();
    window.press(grip);
    window.move({grip.x + 250, grip.y});
    window.advance(200ms);
}

Element tab_styles(Window&)
{
    using namespace ui;
    auto const strip = [](TabStyle style, TabKind kind) {
        ChannelTabs tabs{.tabs = {{.tab_id = 0, .title = "Selected", .selected = true},
                                  {.tab_id = 1, .title = "Unread", .unread = true},
                                  {.tab_id = 2, .title = "Hovered", .hovered = true},
                                  {.tab_id = 3, .title = "A title that is too long for its tab"}},
                         .on_add = [] {},
                         .style = style};
        for (auto& tab : tabs.tabs) {
            tab.kind = kind;
            tab.on_close = [] {};
        }
        return (style == TabStyle::Gold ? ui::wc3_title_bar_base() : ui::top_bar()).child(tabs.render());
    };
    auto const page = div().col().gap(8).bg(rgb(0x000000));
    for (auto const kind : {TabKind::Channel, TabKind::Pink, TabKind::Group})
        page.child(strip(TabStyle::StarCraft2, kind));
    return page.child(strip(TabStyle::Gold, TabKind::Channel));
}

void let_it_appear(TestWindow& window)
{
    window.advance(800ms);
}

Exhibit const pages[] = {
    Exhibit{{.name = "sc2-chat", .make_view = sample_chat(), .pose = type_a_line}},
    Exhibit{{.name = "sc2-chat-small", .size = smallest_window, .make_view = sample_chat(), .pose = type_a_line}},
    Exhibit{{.name = "sc2-chat-six-tabs",
             .size = smallest_window,
             .make_view = sample_chat(open_six_tabs),
             .pose = let_it_appear}},
    Exhibit{{.name = "sc2-chat-rows", .make_view = sample_chat(show_every_kind_of_row), .pose = let_it_appear}},
    Exhibit{{.name = "sc2-chat-person", .make_view = sample_chat(), .pose = point_at_a_friend}},
    Exhibit{{.name = "sc2-chat-filter", .make_view = sample_chat(), .pose = filter_the_roster}},
    Exhibit{{.name = "sc2-chat-dragging", .make_view = sample_chat(), .pose = drag_a_tab}},
    Exhibit{{.name = "sc2-tabs", .size = {900, 196}, .make_view = [] { return tab_styles; }}},
};

} // namespace
} // namespace gallery
