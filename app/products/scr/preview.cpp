/*
 * Fills the view with sample data for Remastered by sending made-up events through
 * `apply_scr_event`, the same path that session events take. The channel, the friends and one
 * whisper refer to the same people, so the panel shows matching names and avatars.
 */
#include "app/products/scr/preview.h"

#include "app/products/scr/chat_events.h"
#include "app/state/overlays.h"

namespace app {
namespace {

using session::ClientEvent;

scr::ScrMember sample_member(std::string name, std::string battle_tag, std::string avatar_file)
{
    return {.name = std::move(name),
            .attributes = {{"battle_tag", std::move(battle_tag)}},
            .avatar = scr::ScrProfileAvatar{.avatar_id = std::move(avatar_file)}};
}

} // namespace

void show_remastered_social(OmbrivantelView& view)
{
    // Set before `active_session` is called, so that the session is the one for this game.
    view.active_product = ProductKind::Remastered;
    auto& session = view.active_session();
    session.status.enter_stage(ConnectionStage::Done);
    session.account.name = "Commander#1998";

    scr::ScrChannelSnapshot const channel{
        .id = 1,
        .name = "Public Chat 1",
        .members = {sample_member("Commander", "Commander#1998", "avatar_terran_marine.jpg"),
                    sample_member("Ilka", "Ilka#2210", "avatar_protoss_zealot.jpg"),
                    sample_member("Brannoch", "Brannoch#1407", "avatar_zerg_queen.jpg")},
    };
    // The friends' names equal the members' BattleTags, which is how Ilka and Brannoch get their
    // avatars in the panel.
    apply_scr_event(view, ClientEvent::ScrChannel{channel});
    apply_scr_event(view, ClientEvent::ScrFriends{{{.name = "Ilka#2210"},
                                                   {.name = "Brannoch#1407", .status = scr::ScrFriendStatus::InGame}}});
    // An incoming whisper with a fixed time, so the preview doesn't depend on the clock.
    session.social.record_whisper({"Ilka#2210"}, "Ready for a game?", false, "4:52 AM");
    overlays::open_overlay(view, ShellOverlay::Social);
}

} // namespace app
