/*
 * Stages Warcraft III chat in a `StagedChat` by applying the events of a network thread straight
 * to its view. The people of `StagedChat::crowd` are converted to this game's members, and `open`
 * turns a list of them into a joined channel. Both staging functions switch the game first, then
 * open channels, then add lines.
 */
#include "app/testing/staged_reforged.h"

#include "app/products/wc3/chat_events.h"
#include "app/products/wc3/wc3_ui_state.h"

#include <fmt/core.h>

namespace app::staged_reforged {
namespace {

using session::ClientEvent;
using Activity = wc3::Wc3Activity;
using Members = std::vector<wc3::Wc3ChannelMember>;

constexpr auto long_name = "AshgateTheUnhurriedKeeperOfTheSeventhGoldMine#2187";

// Activities without a number go to slot 0. The last one names slot 1, so it lands in a tab that
// isn't selected.
Activity const sample_activities[] = {
    {Activity::Notice{"Welcome to the Town Square."}},
    {Activity::ChannelNotice{"Sable: anyone for a relaxed 3v3? I can host until midnight"}},
    {Activity::ChannelNotice{"Ilka Dun: yes! give me five minutes, the kettle is on"}},
    {Activity::MemberJoined{"Ash의_그런트#2187"}},
    {Activity::ChannelNotice{"Ash의_그런트: 안녕하세요! 한 자리 있나요?"}},
    {Activity::ChannelNotice{
        "Sable: always. You take the left creep camp, I will watch the tavern and whoever loses a hero first buys the "
        "next round of tea; those are the rules and they have never once been followed"}},
    {Activity::ChannelNotice{"Otterby: Привет! я тоже с вами, если можно"}},
    {Activity::MemberLeft{"Tobin#2187"}},
    {Activity::ChannelNotice{"Marrow: count me in"}},
    {Activity::ChannelNotice{"Wren: the first round is on me", 1}},
};

// The position decides what the person doesn't provide. Avatars run from "p001" to "p062":
// position 1 gives "p008", and position 9 gives 1 + 63 % 62, "p002". Every third member, from
// position 0 on, has a clan. There is no in-game status here, so such people count as online.
wc3::Wc3ChannelMember member_of(std::string name, sc2::PresenceKind presence, std::size_t position)
{
    using enum wc3::Wc3Status;
    return {.name = std::move(name),
            .avatar_id = fmt::format("p{:03}", 1 + position * 7 % 62),
            .clan_abbreviation = position % 3 == 0 ? std::optional("OWLS") : std::nullopt,
            .identity = {.account_id = 1000 + position},
            .status = presence == sc2::PresenceKind::Away   ? Away
                      : presence == sc2::PresenceKind::Busy ? Busy
                                                            : Online};
}

Members crowd(std::size_t count)
{
    Members members;
    // The size before the insertion is the new member's position, so Marrow is 0 with account
    // 1000.
    for (auto const& person : StagedChat::crowd(count))
        members.push_back(member_of(*person.display_name + "#2187", person.presence, members.size()));
    return members;
}

void open(StagedChat& chat, std::string const& name, std::uint8_t slot, Members members)
{
    // The channel is entered before its members are listed, and the count is taken before they are
    // moved.
    hear(chat, {Activity::ChannelEntered{name, members.size(), slot}});
    apply_wc3_event(chat.view(), ClientEvent::Wc3ChannelMembers{{name, std::move(members), slot}});
}

wc3::Wc3ClanSnapshot night_owls()
{
    wc3::Wc3ClanSnapshot clan{.state =
                                  wc3::Wc3ClanSnapshot::Member{1, "OWLS", "Night Owls", "Clan war on Friday at nine.",
                                                               "We play when the sun is down."}};
    for (auto const& member : crowd(300)) {
        auto const position = static_cast<std::uint32_t>(clan.members.size());
        // Beyond the first three, names are numbered, because the names of a crowd of 300 would
        // repeat.
        auto const name = position < 3 ? member.name : fmt::format("Owlet{}", position);
        // The last value is 1 for position 1 alone. The others go through 2, 3 and 4 in runs of
        // four: position 0 gives 2, position 4 gives 3, position 8 gives 4 and position 12 gives 2
        // again.
        clan.members.push_back({name, member.identity.account_id, position == 1 ? 1 : 2 + position / 4 % 3});
    }
    return clan;
}

} // namespace

void join(StagedChat& chat, std::size_t members)
{
    chat.show(ProductKind::Warcraft3);
    open(chat, "Town Square", 0, crowd(members));
}

void hear(StagedChat& chat, Activity activity)
{
    apply_wc3_event(chat.view(), ClientEvent::Wc3Chat{std::move(activity)});
}

void stage_sample_chat(StagedChat& chat)
{
    chat.show(ProductKind::Warcraft3);
    auto& view = chat.view();
    auto members = crowd(40);
    // These two continue the crowd at positions 40 and 41, so their accounts, 1040 and 1041, are
    // new.
    for (auto const* name : {"Ash의_그런트#2187", long_name})
        members.push_back(member_of(name, sc2::PresenceKind::Available, members.size()));
    open(chat, "Town Square", 0, std::move(members));
    open(chat, "The Tavern", 1, crowd(9));
    open(chat, "Таверна", 2, crowd(5));
    // Puts "Town Square" in front before the sample lines arrive, whichever tab the joins
    // selected.
    view.wc3_ui->select_tab(0, view.now());

    apply_wc3_event(view,
                    ClientEvent::Wc3Friends{{{"Juno Vale#2187", 900}, {"Sable#2187", 1002}, {"Wren#2187", 901, true}}});
    apply_wc3_event(view, ClientEvent::Wc3Clan{night_owls()});
    for (auto const& activity : sample_activities)
        hear(chat, activity);
}

void stage_crowded_chat(StagedChat& chat)
{
    stage_sample_chat(chat);
    auto& view = chat.view();
    // Changes the name in this game's session only. `show` copies the account again, so a later
    // call would undo it.
    view.active_session().account.name = long_name;
    // Slots 0 to 2 are taken by the sample chat, so these tabs get 3 to 5, for six in all.
    for (std::uint8_t slot = 3; auto const* name : {"얼어붙은 왕좌", "The Hall of the Long Forgotten Kings", "Arena"})
        open(chat, name, slot++, crowd(4));
    view.wc3_ui->select_tab(0, view.now());
    push_line(view, "Reforged supports /join <realm> in this client.");
}

} // namespace app::staged_reforged
