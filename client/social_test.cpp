/*
 * Tests whispers, friends and invitations in the real client. `InTheChat` signs in, enters the
 * chat and opens conversations, and the tests read the result from pixels or from the realm. The
 * second test listens in on the realm's requests to learn which of two friends with the same name
 * a whisper was meant for, which the display alone couldn't prove. Variables shared with the
 * realm's thread are read while a stage is held.
 */
#include "client/testing/running_client.h"
#include "realm/testing/quiet_realm.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using toolkit::Point;
using toolkit::VirtualDisplay;

// Positions in a window of the initial size.
constexpr Point friends_button{1130, 737};
constexpr Point panel_frame{766, 470};
constexpr Point first_row{950, 388};
constexpr Point second_row{950, 428};
constexpr Point accept_party_button{674, 656};
constexpr Point whisper_box_edge{1100, 612};
constexpr Point last_bubble_of_the_peer{792, 586};
constexpr Point accept_button{740, 617};
constexpr Point accept_button_edge{740, 598};

/// Matches the message bubbles of the other person, but not the panel's background.
bool is_violet(toolkit::Color color)
{
    auto const red = color.rgba >> 24;
    auto const green = color.rgba >> 16 & 0xff;
    // The margin keeps near-grey colours out: with green at 90, red must be at least 96.
    return red > green + 5;
}

// Green has to lead red by more than 80: with red at 100, 181 is enough and 180 isn't.
bool is_green(toolkit::Color color)
{
    auto const red = color.rgba >> 24;
    auto const green = color.rgba >> 16 & 0xff;
    return green > red + 80;
}

/// A user who has signed in and entered the chat.
struct InTheChat {
    explicit InTheChat(Environment::Variables variables = {}) : client(std::move(variables))
    {
        client.sign_in("Mira");
        enter();
    }

    // Has to be called again after a restart, because the new process has a new window and `main`
    // would still name the old one.
    void enter()
    {
        client.enter_chat();
        main = client.window();
    }

    void await_blue(std::string_view what, Point place) const
    {
        VirtualDisplay::wait_for(what, [&] { return is_bright_blue(display.pixel(main, place)); });
    }

    // Waits for the panel before clicking the row, since the row can't take a click until the
    // panel is there.
    void open_conversation_in(Point row) const
    {
        display.click(main, friends_button);
        await_blue("the panel", panel_frame);
        display.click(main, row);
        await_blue("the conversation", whisper_box_edge);
    }

    RunningClient client;
    // Members are initialised in the order of their declaration, so `client` must stay above this
    // line. `main` is set later, by `enter`.
    VirtualDisplay& display = client.display();
    RunningClient::WindowId main;
};

TEST(RealClient, WhispersWithAFriendAndAcceptsAGroupInvitation)
{
    InTheChat user;
    auto const& display = user.display;
    auto const main = user.main;

    user.open_conversation_in(first_row);
    user.client.say("hello");
    // Nothing in this test speaks for the friend: the realm answers the whisper by itself, and
    // later the request for an invitation too.
    VirtualDisplay::wait_for("the answer", [&] { return is_violet(display.pixel(main, last_bubble_of_the_peer)); });

    user.client.say("may I join your group?");
    display.key("Escape");
    user.await_blue("the invitation", accept_button_edge);
    // Repeats the click until the card is gone. The pointer moves away each time, so that it
    // doesn't rest on the button while the pixel is read.
    VirtualDisplay::wait_for("the card to go", [&] {
        display.click(main, accept_button);
        display.move(main, friends_button);
        return !is_bright_blue(display.pixel(main, accept_button_edge));
    });
}

TEST(RealClient, JoinsAPartyAndTellsTwoFriendsOfOneNameApart)
{
    using realm::Relation::AccountFriend;
    // The realm's thread and the test access these variables only under the realm's lock.
    std::uint32_t whispered_to = 0;
    bool party_answered = false;
    realm::QuietRealm quiet;
    // Only takes notes: `AsUsual` lets the realm go on to handle each request as if nobody had
    // listened.
    quiet.realm->world().intercept([&](realm::Visitor&, realm::ChatRequest const& request) {
        if (auto const* whisper = std::get_if<realm::request::Whisper>(&request))
            whispered_to = whisper->presence_id;
        // `|=` keeps the flag set when other requests follow the answer.
        party_answered |= std::holds_alternative<realm::request::AnswerPartyInvitation>(request);
        return realm::ChatWorld::Handling::AsUsual;
    });
    // `held` looks unused, but it keeps the realm locked while `holds` reads variables that the
    // realm's thread writes.
    auto const await_in_realm = [&](std::string_view what, auto holds) {
        VirtualDisplay::wait_for(what, [&] {
            auto const held = quiet.stage();
            return holds();
        });
    };
    auto& first = quiet.stage()->add({.name = "Abe", .relation = AccountFriend, .battle_tag = "Abe#1111"});
    auto& second = quiet.stage()->add({.name = "Abe", .relation = AccountFriend, .battle_tag = "Abe#2222"});
    // One friend starts offline and comes online after the client has entered the chat, so the
    // list changes while it is in use.
    quiet.stage()->set_presence(first, sc2::PresenceKind::Offline);

    InTheChat user(Environment::Variables{{"OMBRIVANTEL_SERVICE_PROFILE", quiet.realm->profile_file()}});
    {
        // The inner block gives the stage back before the wait below. Holding it would keep the
        // realm's thread from going on.
        auto const stage = quiet.stage();
        stage->set_presence(first, sc2::PresenceKind::Available);
        stage->invite_to_party(stage->named("Kestrel"), stage->named("Mira"));
    }
    VirtualDisplay::wait_for("the invitation",
                             [&] { return is_green(user.display.pixel(user.main, accept_party_button)); });
    user.display.click(user.main, accept_party_button);
    await_in_realm("the answer", [&] { return party_answered; });

    // Both friends are online now: `first` is in the first row and `second` in the second.
    user.open_conversation_in(second_row);
    user.client.say("for the second");
    // Both friends are called Abe, so the id is the only proof that the whisper went to the right
    // one.
    await_in_realm("the second's whisper", [&] { return whispered_to == second.id; });

    // The friends must be told apart in a fresh process as well. `whispered_to` still holds the
    // second's id here, so only a new whisper can satisfy the last wait.
    user.client.restart();
    user.client.await_connection();
    user.enter();
    user.open_conversation_in(first_row);
    user.client.say("for the first");
    await_in_realm("the first's whisper", [&] { return whispered_to == first.id; });
}

} // namespace
} // namespace client
