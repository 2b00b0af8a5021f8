/*
 * Runs the friends panel against a realm that really handles its requests. Tests change people
 * through `stage()`, operate the window, and wait for its text, because the client learns of
 * changes some time later. An interceptor notes outgoing whispers in order without altering how
 * the realm treats them, so a test can compare what the window shows with who received what.
 */
#include "app/testing/realm_client.h"
#include "realm/sc2/directory.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::Pair;

struct FriendsPanelWithRealm : testing::Test, RealmClient {
    FriendsPanelWithRealm()
    {
        realm->world().intercept([this](realm::Visitor&, realm::ChatRequest const& request) {
            if (auto const* whisper = std::get_if<realm::request::Whisper>(&request))
                whispers.emplace_back(whisper->presence_id, whisper->body);
            return realm::ChatWorld::Handling::AsUsual;
        });
        await_connection();
        enter();
    }
    // Removes the handler while `whispers` still exists, since the handler writes to it through
    // `this`.
    ~FriendsPanelWithRealm() override { realm->world().intercept({}); }

    void click_and_wait(toolkit::Id id)
    {
        window().click(id);
        advance(500ms);
    }

    void pick(std::string_view name)
    {
        window().click_text(name);
        advance(500ms);
    }

    /// Sends a whisper. Waits until the conversation shows it and the realm has received it.
    void whisper(std::string const& text)
    {
        window().type(text);
        window().key("enter");
        // Both conditions matter: the window may show the line before the realm has it. The lock
        // is held for the whole check, as the handler may be adding to the vector.
        await(text, [&] {
            auto const held = stage();
            return !whispers.empty() && whispers.back().second == text &&
                   window().read("conversation-viewport").ends_with(text);
        });
    }

    void await_in_lists(std::string const& text)
    {
        // The window's texts are read as one string, joined by " | ". A search for "5 of 7 online
        // | Juniper" thus checks the count and the first friend together.
        await(text, [&] { return window().read("social-results-scroll").find(text) != std::string::npos; });
    }

    realm::Person& person(std::string_view name) { return stage()->named(name); }

    /// The recipients' presence ids and the texts. Guarded by `stage()`.
    std::vector<std::pair<std::uint32_t, std::string>> whispers;
};

TEST_F(FriendsPanelWithRealm, FriendComesOnlineAndExchangesWhispersWithTheUser)
{
    click_and_wait("friends");
    await_in_lists("5 of 7 online | Juniper");
    // Halcyon is offline at first. Coming online raises the count from 5 to 6 and puts the row
    // ahead of Juniper's.
    stage()->set_presence(person("Halcyon"), sc2::PresenceKind::Available);
    await_in_lists("6 of 7 online | Halcyon | Juniper");

    pick("Halcyon");
    whisper("long time no see");
    EXPECT_THAT(whispers, ElementsAre(Pair(person("Halcyon").id, "long time no see")));
    // Arrives while the conversation is open, so it doesn't count as unread. That is why the
    // header further down says 1 and not 2.
    stage()->whisper(person("Halcyon"), person(user_name), "too long");
    await_text("too long");

    click_and_wait("conversation-back");
    stage()->whisper(person("Halcyon"), person(user_name), "still there?");
    await_in_lists("WHISPERS | 1 unread | Halcyon");
    pick("Halcyon");
    EXPECT_THAT(window().read("conversation-scroll"), EndsWith("still there?"));
    // Opening the conversation has marked it as read, so the header has no count between WHISPERS
    // and the name.
    click_and_wait("conversation-back");
    await_in_lists("WHISPERS | Halcyon");
}

TEST_F(FriendsPanelWithRealm, FriendsWithTheSameNameGetOnlyTheirOwnWhispers)
{
    auto const befriend = [this](std::string tag) {
        return stage()
            ->add({.name = "Abe", .relation = realm::Relation::AccountFriend, .battle_tag = std::move(tag)})
            .id;
    };
    auto const first = befriend("Abe#1111");
    auto const second = befriend("Abe#2222");
    click_and_wait("friends");
    // With two friends called Abe, the rows show the full tags, which lets the test pick one of
    // them.
    await_in_lists("7 of 9 online | Abe#1111 | Abe#2222");

    pick("Abe#2222");
    whisper("for the second");
    click_and_wait("conversation-back");
    // The second Abe has moved to WHISPERS, so the friends' count drops from 7 of 9 to 6 of 8.
    await_in_lists("6 of 8 online | Abe#1111 | Juniper");
    // Now picks the row under WHISPERS, where the first time it was the one under FRIENDS. Both
    // must lead to the same person.
    pick("Abe#2222");
    whisper("for the second again");
    click_and_wait("conversation-back");
    pick("Abe#1111");
    whisper("for the first");

    EXPECT_THAT(whispers, ElementsAre(Pair(second, "for the second"), Pair(second, "for the second again"),
                                      Pair(first, "for the first")));
}

TEST_F(FriendsPanelWithRealm, InvitationsCanBeAcceptedOnACardOrInTheTranscript)
{
    stage()->invite_to_club(person(user_name), realm::club_id::war_council);
    await_text(realm::find_club(realm::club_id::war_council)->name);
    advance(300ms);
    // Invitations are numbered from 1 in order of arrival. The club's is 1 and the party's further
    // down is 2.
    click_and_wait({"invitation-accept", 1});
    EXPECT_FALSE(window().has("invitation-toasts"));
    // Asks the realm and not the window, so the acceptance must really have arrived there.
    await("the membership", [this] { return stage()->named(user_name).clubs.contains(realm::club_id::war_council); });

    stage()->invite_to_party(person("Kestrel"), person(user_name));
    await_text("invites you to a party");
    // This invitation appears in the transcript and not on a card, so the click on "ACCEPT" below
    // can't hit a card's button.
    EXPECT_FALSE(window().has("invitation-toasts"));
    window().click_text("ACCEPT");
    await("the party", [this] { return sc2_ui().party() != nullptr; });
    EXPECT_FALSE(window().has({"party-invitation", 2}));
}

} // namespace
} // namespace app
