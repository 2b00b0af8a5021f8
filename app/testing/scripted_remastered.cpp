/*
 * Drives the client through StarCraft: Remastered chat without a network. The constructor signs in
 * to StarCraft II, then to this game, and enters it. After that, the `hear` functions feed in
 * channel snapshots and lines, and `lines` reads the transcript back.
 */
#include "app/testing/scripted_remastered.h"

namespace app {

using session::ClientEvent;

ScriptedRemastered::ScriptedRemastered()
{
    connect({"S2", "S1"});
    sign_in();
    enter(game);
}

scr::ScrMember ScriptedRemastered::member(std::string const& name, std::string presence, std::string avatar)
{
    // The "presence" attribute is present even when its value is empty. `member("Mira")` gets the
    // BattleTag "Mira#1234", the same as the account in `sign_in`.
    return {.name = name,
            .attributes = {{"battle_tag", name + "#1234"}, {"presence", std::move(presence)}},
            .avatar = scr::ScrProfileAvatar{std::move(avatar)}};
}

void ScriptedRemastered::sign_in(std::uint64_t account)
{
    report(ClientEvent::Stage{ConnectionStage::Web}, game);
    report(ClientEvent::AccountGames{{account, "Mira#1234"}}, game);
    report(ClientEvent::Stage{ConnectionStage::Done}, game);
    hear_members({member("Mira"), member("Ilka")});
}

void ScriptedRemastered::hear(ClientEvent event)
{
    report(std::move(event), game);
    window().advance(1s);
}

void ScriptedRemastered::hear_members(std::vector<scr::ScrMember> members, std::uint32_t channel_id, std::string name)
{
    hear(ClientEvent::ScrChannel{{.id = channel_id, .name = std::move(name), .members = std::move(members)}});
}

void ScriptedRemastered::hear_line(scr::ScrChatMessage message)
{
    hear(ClientEvent::ScrChat{std::move(message)});
}

std::vector<std::string> ScriptedRemastered::lines()
{
    std::vector<std::string> texts;
    // Needs a joined channel: `value()` throws without one, where the Warcraft III counterpart
    // returns an empty list.
    for (auto const& channel = state().channel.value(); auto const& entry : channel.transcript.entries)
        texts.push_back(channel.text_of(entry));
    return texts;
}

} // namespace app
