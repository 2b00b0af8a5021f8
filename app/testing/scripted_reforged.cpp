/*
 * Drives the client through Warcraft III chat without a network. Each `hear` function wraps its
 * argument in an event and passes it to `hear(ClientEvent)`, which reports it for this game and
 * lets the window's clock run on. `tabs` and `lines` then turn the resulting state into plain text
 * for a test to compare.
 */
#include "app/testing/scripted_reforged.h"

#include "app/chat/typing.h"
#include "system/strings.h"

namespace app {

using session::ClientEvent;

ScriptedReforged::ScriptedReforged()
{
    // StarCraft II signs in first and names W3 among the owned games. Warcraft III is entered
    // last, when its own sign-in has finished.
    connect({"S2", "W3"});
    sign_in();
    enter(game);
}

wc3::Wc3ChannelMember ScriptedReforged::member(std::string name, std::uint64_t account, wc3::Wc3Status status,
                                               std::string avatar_id)
{
    return {.name = std::move(name), .avatar_id = std::move(avatar_id), .identity = {account}, .status = status};
}

void ScriptedReforged::sign_in(std::uint64_t account)
{
    report(ClientEvent::Stage{ConnectionStage::Web}, game);
    report(ClientEvent::AccountGames{{.account_id = account, .battle_tag = "Mira#1234", .region = 2}}, game);
    hear_of(Activity::ChannelEntered{"Square", 2});
    hear_members({member("Mira#1234", account), member("Ilka#77", ilka)});
    hear(ClientEvent::Stage{ConnectionStage::Done});
}

void ScriptedReforged::hear(ClientEvent event)
{
    // This takes a tick plus a second of the client's time, which a test of timeouts has to count.
    report(std::move(event), game);
    window().advance(1s);
}

void ScriptedReforged::hear_of(decltype(Activity::what) what)
{
    hear(ClientEvent::Wc3Chat{{std::move(what)}});
}

void ScriptedReforged::hear_members(Members members, std::uint8_t slot)
{
    hear(ClientEvent::Wc3ChannelMembers{{.members = std::move(members), .slot = slot}});
}

void ScriptedReforged::enter_channel(std::string name, std::uint8_t slot, Members members)
{
    if (state().tabs.shown())
        pick_audience(view(), {.name = name});
    // The count is read here, because the next line moves the members away.
    hear_of(Activity::ChannelEntered{std::move(name), members.size(), slot});
    hear_members(std::move(members), slot);
}

std::string ScriptedReforged::tabs()
{
    std::vector<std::string> names;
    // With "Square" selected and an unread "Tavern", the result is "[Square] Tavern*". Tabs are
    // compared by address, so two tabs with the same name stay distinct.
    for (auto const& open : state().tabs.open)
        names.push_back((&open == state().tabs.shown() ? "[" + open.name + "]" : open.name) + (open.unread ? "*" : ""));
    return strings::join(names, " ");
}

std::vector<std::string> ScriptedReforged::lines(std::uint8_t slot)
{
    std::vector<std::string> texts;
    // A slot without a tab gives an empty list.
    if (auto const* const open = state().tab_in_slot(slot))
        std::ranges::transform(open->transcript.entries, std::back_inserter(texts), Wc3ChannelTab::text_of);
    return texts;
}

} // namespace app
