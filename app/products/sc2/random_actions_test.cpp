// Random service events and user actions, in any order, must leave the tabs valid and the window idle.

#include "app/products/sc2/actions/conversations.h"
#include "app/sessions/connection.h"
#include "app/state/overlays.h"
#include "app/testing/scripted_client.h"
#include "system/testing/seeded_random.h"

#include <gtest/gtest.h>

#include <set>

namespace app {
namespace {

namespace events = sc2::chat;
using session::ClientEvent;
using Key = ConversationKey;

// The number of steps for one seed. The two seeds below make 500 steps if nothing fails.
constexpr int steps = 250;

// Each step draws one action, and the tabs are checked after it. The random numbers start from the
// test parameter, so a seed and a step number are enough to find a failure again.
class RandomActions : public testing::TestWithParam<std::uint64_t>, public ScriptedClient {
protected:
    RandomActions()
    {
        connect();
        enter();
    }

    void take_a_step()
    {
        using Step = void (RandomActions::*)();
        // An action that is listed twice comes up twice as often: use_the_tabs has 2 chances in
        // 10, the others 1 in 10.
        constexpr Step all_steps[] = {
            &RandomActions::open_a_tab,    &RandomActions::confirm_a_join,  &RandomActions::report_a_failure,
            &RandomActions::receive_lines, &RandomActions::change_members,  &RandomActions::use_the_tabs,
            &RandomActions::use_the_tabs,  &RandomActions::click_somewhere, &RandomActions::type,
            &RandomActions::return_to_chat};
        (this->*one_of(all_steps))();
        // Half of the draws let no time pass, so several events can meet at the same instant. The
        // other two can stop in the middle of an animation, such as the 320 ms cross-fade between
        // tabs.
        window().advance(one_of({0ms, 0ms, 60ms, 200ms}));
    }

    void expect_valid_tabs()
    {
        auto const& ui = sc2_ui();
        std::set<std::string> keys;
        std::set<std::uint8_t> slots;
        for (auto const& channel : ui.tabs.open) {
            // The insertion fails for a key that is already in the set, which means that two tabs
            // hold the same conversation.
            EXPECT_TRUE(keys.insert(channel.key.text()).second) << channel.title;
            // A tab that has not joined is left out, and its slot is not read.
            EXPECT_TRUE(!channel.joined() || slots.insert(*channel.channel_slot).second) << channel.title;
        }
        // The party does not count here as it has no tab, so if it is the only conversation, none
        // needs to be selected.
        if (ui.tab_keys().empty())
            return;
        // This must be an ASSERT, because the lines below use the selected tab and there would be
        // none.
        ASSERT_TRUE(ui.selected_channel());
        EXPECT_FALSE(selected_tab().is_party());
        EXPECT_FALSE(selected_tab().unread);
    }

    /// Closes what covers the chat, and reconnects after a failure.
    void return_to_chat()
    {
        window().key("escape");
        if (view().sc2_session().status.error) {
            reconnect(view(), ProductKind::StarCraft2);
            connect();
            enter();
        }
    }

private:
    // The array's size is deduced from the braces at the call. If the choices differ in type, as
    // the keys below do, the caller must name T.
    template <class T, std::size_t count>
    T one_of(T const (&choices)[count])
    {
        return choices[random_.below(count)];
    }

    // With only four keys and four different slots, the steps keep hitting the same conversations,
    // which makes repeated joins and reused slots likely.
    Key some_key() { return one_of<Key>({Key::general(), Key::Public{1030}, Key::Private{"Den"}, Key::Club{7}}); }
    std::uint8_t some_slot() { return one_of<std::uint8_t>({0, 0, 1, 2, events::party_slot}); }
    float up_to(std::size_t limit) { return static_cast<float>(random_.below(limit)); }

    events::MemberEntry someone()
    {
        // Handles go from 0 to 39, but change_members lists only 0 to 31. A line can therefore
        // come from somebody who is not in the roster.
        auto const handle = static_cast<std::uint32_t>(random_.below(40));
        return sample_member(handle, "Player" + std::to_string(handle));
    }

    void open_a_tab() { open_conversation(view(), some_key()); }

    void confirm_a_join()
    {
        // The party's slot always comes with the party's key. Any other slot gets a random key, so
        // it may already belong to a different conversation.
        auto const slot = some_slot();
        chat(
            events::ChannelJoined{.key = slot == events::party_slot ? Key::Party{} : some_key(), .channel_slot = slot});
    }

    void report_a_failure()
    {
        // Three of the eight numbers report a failure, and the other five return to the chat.
        // Otherwise the run could spend much of its time disconnected.
        switch (random_.below(8)) {
        case 0: return report(ClientEvent::Failed{"The line went dead."});
        case 1: return chat(events::JoinFailed{some_key(), 10000});
        case 2: return chat(events::RemovedFromChannel{{}, some_slot()});
        default: return return_to_chat();
        }
    }

    /// Sometimes sends so many lines that the transcript drops its oldest entries.
    void receive_lines()
    {
        auto const slot = some_slot();
        for (int lines = one_of({1, 1, 1, 700}); lines > 0; --lines)
            worker().send(ClientEvent::Sc2Chat{events::Message{"see www.example.org", someone(), slot}});
        chat(events::PartyInvitation{"Ilka", 3});
    }

    void change_members()
    {
        auto const slot = some_slot();
        std::vector<events::MemberEntry> members;
        // Each of the 32 people is listed with a chance of 5 in 6, so successive updates make some
        // people join and others leave.
        for (std::uint32_t handle = 0; handle < 32; ++handle)
            if (random_.below(6) > 0)
                members.push_back(sample_member(handle, "Player" + std::to_string(handle)));
        // The complete update that follows may lack the person who has just joined, for example
        // handle 35.
        chat(events::MemberJoined{someone(), slot});
        chat(events::RosterUpdate{std::move(members), true, slot});
    }

    /// Clicks a tab or its close button, or keeps the mouse button down during the next steps.
    void use_the_tabs()
    {
        constexpr float tab_width = 182, first_title = 130, first_close_button = 206, height = 25;
        // The x positions are 130, 312 and 494 for titles, and 206, 388 and 570 for close buttons.
        // There may be fewer than three tabs, so the place can also be empty.
        toolkit::Point const place{one_of({first_title, first_title, first_close_button}) + tab_width * up_to(3),
                                   height};
        window().move(place);
        // The exchange flips held_ and returns its old value. A button held since an earlier step
        // is released here, at a new place, which ends a drag. Otherwise held_ is now true and the
        // press follows.
        if (std::exchange(held_, !held_))
            return window().release(place);
        window().press(place);
        // Two times in three the press becomes a click. The third time the button stays down, and
        // the next steps happen during a drag.
        if (random_.below(3) > 0) {
            window().release(place);
            held_ = false;
        }
    }

    void click_somewhere()
    {
        // The y position starts at 60, well below the height of 25 at which the tabs are clicked.
        toolkit::Point const place{up_to(1100), 60 + up_to(700)};
        window().move(place);
        // The mouse has already moved, so a drag goes on, but a click now would press a button
        // that is already down.
        if (held_ || view().warning_visible()) // The warning may have a button that quits the client.
            return;
        window().wheel(place, one_of({-300.f, 0.f, 300.f}));
        window().click(place);
    }

    void type()
    {
        window().key("enter");
        // Pieces such as "/w P" leave a name half typed when the last key arrives.
        window().type(one_of({"hi ", "/join ", "/w P", "@", "/p"}));
        window().key(one_of({"up", "down", "tab", "enter", "end", "ctrl-z", "ctrl-c"}));
    }

    SeededRandom random_{GetParam()};
    bool held_ = false;
};

TEST_P(RandomActions, LeaveValidTabsAndAnIdleWindow)
{
    // The loop ends at the first failure, since later steps would only repeat it. The trace adds
    // the step number to the message.
    for (int step = 0; step < steps && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        take_a_step();
        expect_valid_tabs();
    }
    // A minute is longer than the 15 s after which a join times out. The extra second lets
    // animations end that such late changes have started.
    window().advance(1min);
    window().advance(1s);
    EXPECT_FALSE(window().wants_frame());
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomActions, testing::Values(1, 2));

} // namespace
} // namespace app
