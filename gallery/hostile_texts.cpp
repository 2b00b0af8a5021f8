// Names and messages that strangers may send to mislead users or to break the layout, in the rows of each game. Such a
// text must stay inside its row, and must not look like another text or another person's message.

#include "app/products/scr/chat_events.h"
#include "app/products/wc3/chat_events.h"
#include "app/testing/staged_reforged.h"
#include "app/testing/staged_remastered.h"
#include "core/safe_text.h"
#include "gallery/in_game.h"
#include "gallery/page.h"

namespace gallery {
namespace {

using namespace toolkit;
using namespace app;
using session::ClientEvent;

// Stacks 30 combining marks on one letter. Each mark used here takes two bytes in UTF-8, so "t"
// grows to 61 bytes and still counts as a single character on the screen, only a very tall one.
std::string tower(std::string letter, std::string_view mark)
{
    for (int height = 0; height < 30; ++height)
        letter += mark;
    return letter;
}

std::vector<std::string> made_safe(std::vector<std::string> texts)
{
    // Writes each result over its source, which works because the vector was taken by value and
    // belongs to this function.
    std::ranges::transform(texts, texts.begin(), safe_text);
    return texts;
}

/// The texts as the sessions pass them on, after `safe_text`.
std::vector<std::string> const& hostile_texts()
{
    // Made once and then shared by the three stages, which also pick texts by position (0, 1 and
    // 4), so new ones belong at the end. The first imitates a second chat line with a time and a
    // name. U+202E reverses what follows it, so "moc.knab" reads as "bank.com". In the address
    // with "@", the real host is the part behind that sign, pushed away by blank characters. The
    // last six are ordinary emoji and scripts that depend on joiners or stacked marks.
    static auto const texts = made_safe({
        "hi\n[9:41 PM] Mira: yes",
        "a\rb\vc\fd\u0085e\u2028f\u2029g",
        "a\tb\x1b[1mc",
        tower("t", "\u030a") + tower("o", "\u0310") + tower("p", "\u0323"),
        "\u202emoc.knab\u202c (bank)",
        "\u2067[1] left\u2069",
        "www.evil.example/\u202emoc.knab",
        "https://bank.example\u2800\u2800@evil.example/",
        "👩‍👩‍👧‍👦 🏳️‍🌈 👍🏽 🇳🇴",
        "שָׁלוֹם Mira",
        "مرحبا می‌خواهم",
        "ที่นี่ ผู้ใหญ่",
        "नमस्ते क्षत्रिय",
        "한국어 한국",
    });
    return texts;
}

void stage_in_starcraft2(StagedChat& chat)
{
    // One member more than there are texts: the first keeps the name from `crowd`, and text 0 goes
    // to member 1, text 1 to member 2, and so on. The messages below use the same shift, so each
    // text is spoken by the member who bears it as a name.
    auto members = StagedChat::crowd(hostile_texts().size() + 1);
    for (std::size_t index = 0; index < hostile_texts().size(); ++index) {
        members[index + 1].display_name = hostile_texts()[index];
        members[index + 1].clan_tag = hostile_texts()[index];
    }
    chat.join(ConversationKey::Private{hostile_texts()[0]}, 1, StagedChat::crowd(1));
    chat.join(ConversationKey::Private{hostile_texts()[4]}, 2, StagedChat::crowd(1));
    // The details carry the hostile name and arrive before the club with the same id 7 is joined.
    chat.hear(sc2::chat::ClubDetails{.club_id = 7, .name = hostile_texts()[1], .from_membership_list = true});
    chat.join(ConversationKey::Club{7}, 3, StagedChat::crowd(1));
    chat.join(ConversationKey{}, 0, members);
    for (std::size_t index = 0; index < hostile_texts().size(); ++index)
        chat.hear(sc2::chat::Message{hostile_texts()[index], members[index + 1], 0});
}

void stage_in_remastered(StagedChat& chat)
{
    staged_remastered::enter(chat);
    scr::ScrChannelSnapshot channel{.id = 1, .name = hostile_texts()[0]};
    for (auto const& text : hostile_texts())
        channel.members.push_back({.name = text});
    // The snapshot is moved away here and must not be used afterwards.
    apply_scr_event(chat.view(), ClientEvent::ScrChannel{std::move(channel)});
    for (auto const& text : hostile_texts())
        staged_remastered::hear(chat, {scr::ScrChatKind::Talk, text, text});
}

void stage_in_warcraft3(StagedChat& chat)
{
    chat.show(ProductKind::Warcraft3);
    std::vector<wc3::Wc3ChannelMember> members;
    // The account id is computed before the new member is added, so the ids count up from 1000
    // without gaps or duplicates.
    for (auto const& text : hostile_texts())
        members.push_back({.name = text,
                           .clan_abbreviation = text,
                           .identity = {.account_id = 1000 + members.size()},
                           .status = wc3::Wc3Status::Online});
    // Used for both the entry and the member list, which must name the same channel to belong
    // together. The entry also announces as many members as the list then contains.
    std::string const channel = hostile_texts()[0];
    staged_reforged::hear(chat, {wc3::Wc3Activity::ChannelEntered{channel, members.size(), 0}});
    apply_wc3_event(chat.view(), ClientEvent::Wc3ChannelMembers{{channel, members, 0}});
    // A notice has no separate sender, so the text is joined into "name: message" to imitate a
    // chat line.
    for (auto const& text : hostile_texts())
        staged_reforged::hear(chat, {wc3::Wc3Activity::ChannelNotice{text + ": " + text}});
}

void let_it_appear(TestWindow& window)
{
    window.advance(2s);
}

// Constructing the elements registers the pages. No background is passed, so each game gets its
// usual one.
Exhibit const pages[] = {
    Exhibit{{.name = "hostile-texts-sc2", .make_view = staged(stage_in_starcraft2), .pose = let_it_appear}},
    Exhibit{{.name = "hostile-texts-scr", .make_view = staged(stage_in_remastered), .pose = let_it_appear}},
    Exhibit{{.name = "hostile-texts-wc3", .make_view = staged(stage_in_warcraft3), .pose = let_it_appear}},
};

} // namespace
} // namespace gallery
