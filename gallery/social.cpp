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
using enum PresenceStatus;

struct Friend {
    char const* name;
    PresenceStatus presence;
};

constexpr Friend friends[] = {
    {"Juno Vale#2210", Available}, {"Sable#1407", InGame},     {"Pim#3381", Away},         {"Wren#1150", Busy},
    {"Tobin#2764", InGame},        {"Halloway#1893", Offline}, {"Korrin#4022", Available}, {"Otterby#2519", Offline},
};

struct Whisper {
    char const* peer;
    bool outgoing;
    char const* time;
    char const* text;
};

constexpr Whisper whispers[] = {
    {"Sable", true, "6:41 PM", "are we still on for tonight?"},
    {"Sable", false, "6:58 PM", "of course"},
    {"Sable", false, "6:58 PM", "I will host as soon as this match is over, so bring the build you promised me"},
    {"Sable", true, "6:58 PM", "the one that never works?"},
    {"Juno Vale", false, "6:52 PM", "the cast starts at ten"},
    {"Juno Vale", false, "6:53 PM", "I saved you a seat in the lobby, come early if you can"},
    {"Quillfeather", true, "6:20 PM", "thanks for the link"},
};

PortraitImage sample_portrait(ProductKind product, size_t number)
{
    constexpr std::array avatars{"avatar_protoss_zealot.jpg", "avatar_zerg_queen.jpg", "avatar_terran_marine.jpg"};
    if (product == ProductKind::Remastered)
        return {asset(fmt::format("images/products/scr/avatars/{}", avatars[number % avatars.size()]))};
    if (product == ProductKind::Warcraft3)
        return {asset(fmt::format("images/products/wc3/portraits/p{:03}.png", number + 4))};
    return *portrait_of(StagedChat::crowd(number + 1).back().presence_detail);
}

void open_panel(OmbrivantelView& view)
{
    auto& social = view.active_session().social;
    std::vector<SocialEntry> entries;
    for (auto const& [name, presence] : friends) {
        auto entry = SocialEntry::of({name});
        entry.presence = presence;
        entry.portrait = sample_portrait(view.active_product, entries.size());
        entries.push_back(std::move(entry));
    }
    social.set_friends(std::move(entries));
    for (auto const& [peer, outgoing, time, text] : whispers)
        social.record_whisper({peer}, text, outgoing, time);
    overlays::open_overlay(view, ShellOverlay::Social);
}

View with_invitations()
{
    auto const chat = std::make_shared<StagedChat>();
    chat->stage_sample_chat();
    for (uint32_t const club_id : {5322, 5323, 5324})
        chat->hear(sc2::chat::ClubInvitation{.club_id = club_id});
    chat->hear(sc2::chat::ClubDetails{.club_id = 5323, .name = "Night Owls"});
    chat->hear(sc2::chat::ClubDetails{.club_id = 5324, .name = "The Long Way Round The Map Society"});
    return [chat](Window& window) { return chat->render(window); };
}

void let_it_appear(TestWindow& window)
{
    window.advance(2s);
}

void point_at_a_friend(TestWindow& window)
{
    let_it_appear(window);
    window.hover({"social-friend", 1});
}

void write_to_a_friend(TestWindow& window)
{
    let_it_appear(window);
    window.click({"social-whisper", 2});
    window.advance(SocialModel::slide_time);
    window.type("see you there");
}

bool exhibit_panels()
{
    for (auto const product : all_products) {
        auto const game = strings::ascii_lower(program_code(product));
        auto const make_view = [product] { return in_game(product, open_panel); };
        Exhibit{{.name = "social-lists-" + game, .make_view = make_view, .pose = point_at_a_friend}};
        Exhibit{{.name = "social-conversation-" + game,
                 .size = {860, 540},
                 .make_view = make_view,
                 .pose = write_to_a_friend}};
    }
    return true;
}

bool const exhibited = exhibit_panels();
Exhibit const invitations{
    {.name = "social-invitations", .size = {860, 540}, .make_view = with_invitations, .pose = let_it_appear}};

} // namespace
} // namespace gallery
