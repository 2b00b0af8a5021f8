/*
 * Stages StarCraft: Remastered chat in a `StagedChat` by applying events straight to its view. A
 * channel arrives as one snapshot with its members, built by `public_channel` from
 * `StagedChat::crowd`, and lines follow one at a time through `hear`. `enter` switches to the game
 * without joining a channel, and the other staging functions begin with it.
 */
#include "app/testing/staged_remastered.h"

#include "app/products/scr/chat_events.h"

namespace app::staged_remastered {
namespace {

using session::ClientEvent;
using enum scr::ScrChatKind;

// Handed out in turn by position, so every fourth member has "none".
constexpr char const* avatars[] = {"avatar_terran_marine", "avatar_protoss_zealot", "avatar_zerg_queen", "none"};

struct Saying {
    scr::ScrChatKind kind;
    char const* speaker;
    char const* text;
};

// Shows each kind of line used here next to ordinary talk, with Korean and Cyrillic text, a line
// long enough to wrap and a very long name. Information, broadcasts and alerts have no speaker.
constexpr Saying sample_lines[] = {
    {Information, "", "Welcome. Type /help for the commands."},
    {Talk, "Sable", "anyone for a relaxed 3v3? I can host until midnight"},
    {Talk, "Ilka Dun", "yes! give me five minutes, the kettle is on"},
    {Emote, "Tobin", "counts his mutalisks twice"},
    {Talk, "Ash의_질럿", "안녕하세요! 한 자리 있나요?"},
    {Talk, "Sable",
     "always. You take the left lane, I will watch the ramp and whoever loses a base first buys the next round of "
     "tea; those are the rules and they have never once been followed"},
    {Broadcast, "", "The ladder season ends on Sunday at midnight."},
    {Talk, "Otterby", "Привет! я тоже с вами, если можно"},
    {Whisper, "Juno Vale", "the cast starts at ten, I saved you a seat"},
    {Alert, "", "That channel is restricted."},
    {Talk, "AshgateTheUnhurriedKeeperOfTheSeventhExpansion", "gl hf"},
    {Talk, "Marrow", "count me in"},
};

// Turns the presence into attributes, with none added for an available member. In a game, an odd
// position gets "game_info" and an even one "lobby_info": Ilka Dun at 1 has the former, the
// stranger at 16 the latter. Operators are at positions 1, 12, 23 and so on.
scr::ScrMember member_of(std::string const& name, sc2::PresenceKind presence, std::size_t position)
{
    scr::ScrMember member{.name = name,
                          .attributes = {{"battle_tag", name + "#2187"}},
                          .avatar = scr::ScrProfileAvatar{avatars[position % std::size(avatars)]},
                          .is_operator = position % 11 == 1};
    if (presence == sc2::PresenceKind::InGame)
        member.attributes.emplace_back(position % 2 ? "game_info" : "lobby_info", "3v3");
    else if (presence != sc2::PresenceKind::Available)
        member.attributes.emplace_back("presence", presence == sc2::PresenceKind::Away ? "away" : "busy");
    return member;
}

scr::ScrChannelSnapshot public_channel(std::size_t members)
{
    scr::ScrChannelSnapshot channel{.id = 1, .name = "Public Chat 1", .is_public = true};
    for (auto const& person : StagedChat::crowd(members)) {
        auto const position = channel.members.size();
        // `crowd` repeats its names, but this game identifies members by name.
        auto const name = *person.display_name + (position < 100 ? "" : std::to_string(position));
        channel.members.push_back(member_of(name, person.presence, position));
    }
    return channel;
}

} // namespace

void enter(StagedChat& chat)
{
    chat.show(ProductKind::Remastered);
}

void join(StagedChat& chat, std::size_t members)
{
    enter(chat);
    // The snapshot carries the name and all members at once, so no separate member event is
    // needed.
    apply_scr_event(chat.view(), ClientEvent::ScrChannel{public_channel(members)});
}

void hear(StagedChat& chat, scr::ScrChatMessage message)
{
    apply_scr_event(chat.view(), ClientEvent::ScrChat{std::move(message)});
}

void stage_sample_chat(StagedChat& chat)
{
    enter(chat);
    auto channel = public_channel(40);
    // The two names also speak in `sample_lines`. They are added as members so that their lines
    // have someone in the channel behind them.
    for (auto const* name : {"Ash의_질럿", "AshgateTheUnhurriedKeeperOfTheSeventhExpansion"})
        channel.members.push_back(member_of(name, sc2::PresenceKind::Available, channel.members.size()));
    apply_scr_event(chat.view(), ClientEvent::ScrChannel{std::move(channel)});
    // Friends are given by BattleTag, in the form that `member_of` builds, so all three match
    // members of the channel.
    apply_scr_event(chat.view(), ClientEvent::ScrFriends{{{"Juno Vale#2187"}, {"Sable#2187"}, {"Wren#2187"}}});
    for (auto const& [kind, speaker, text] : sample_lines)
        hear(chat, {kind, speaker, text});
}

} // namespace app::staged_remastered
