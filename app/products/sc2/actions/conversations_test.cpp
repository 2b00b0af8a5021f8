#include "app/products/sc2/actions/conversations.h"

#include "app/chat/typing.h"
#include "app/products/sc2/composer/completion.h"
#include "app/sessions/connection.h"
#include "app/sessions/deadlines.h"
#include "app/sessions/notices.h"
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

namespace events = sc2::chat;
using session::ClientEvent;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using testing::SizeIs;
using Join = SessionCommand::Join;
using Key = ConversationKey;
using Leave = SessionCommand::Leave;

struct Conversations : testing::Test, ScriptedClient {
    Conversations()
    {
        connect();
        view().games.entered = true;
    }

    void open_and_join(std::string const& name, std::uint8_t slot)
    {
        open_conversation(view(), Key::Private{name});
        confirm_join(Key::Private{name}, slot);
    }

    void close_tab(std::size_t position)
    {
        sc2_ui().tabs.motion.closing = {sc2_ui().tabs.open.at(position).tab_id, view().now()};
        meet_deadlines(view(), view().now() + ClosingTab::length);
    }

    void acknowledge_notice()
    {
        close_warning(view());
        meet_deadlines(view(), view().now() + 260ms);
    }

    auto titles() { return tab_titles(sc2_ui()); }
    std::string last_line() { return transcript_lines(selected_tab()).back(); }
};

TEST_F(Conversations, TabsContinueAfterAReconnectWithOtherSlots)
{
    open_and_join("Den", 1);
    chat(events::Message{"before", sample_member(2, "Ilka"), 1});
    report(ClientEvent::Failed{"the line broke"});
    chat(events::Message{"to nobody", sample_member(2, "Ilka"), 1});

    reconnect(view(), ProductKind::StarCraft2);
    report(ClientEvent::Stage{ConnectionStage::Web});
    confirm_join(Key::Private{"Den"}, 0);
    report(ClientEvent::Stage{ConnectionStage::Done});
    confirm_join(Key::general(), 1);
    chat(events::Message{"after", sample_member(2, "Ilka"), 0});
    chat(events::Message{"elsewhere", sample_member(2, "Ilka"), 1});

    EXPECT_THAT(transcript_lines(selected_tab()),
                ElementsAre("You joined Den · 1 online", "Ilka: before", "You joined Den · 1 online", "Ilka: after"));
    EXPECT_FALSE(selected_tab().unread);
    EXPECT_TRUE(sc2_ui().tabs.open[0].unread);
    select_tab(view(), 0);
    EXPECT_FALSE(selected_tab().unread);
    EXPECT_EQ(last_line(), "Ilka: elsewhere");
}

TEST_F(Conversations, TabsKeepDraftFilterAndSelectionWhenMovedOrClosed)
{
    window().frame();
    sc2_ui().inputs.composer->set_text("for General");
    sc2_ui().inputs.roster_filter->set_text("ilk");
    composer::on_composer_text_changed(view());
    open_and_join("Den", 1);
    open_and_join("Loft", 2);
    EXPECT_EQ(sc2_ui().inputs.composer->text(), "");
    sc2_ui().inputs.composer->set_text("for Loft");

    move_tab(view(), {0, 2});
    close_tab(0);
    EXPECT_EQ(selected_tab().title, "Loft");
    EXPECT_EQ(sc2_ui().inputs.composer->text(), "for Loft");
    EXPECT_THAT(worker().take<Leave>(), ElementsAre(Field(&Leave::slot, 1)));

    select_tab(view(), 1);
    EXPECT_EQ(sc2_ui().inputs.composer->text(), "for General");
    EXPECT_EQ(sc2_ui().inputs.roster_filter->text(), "ilk");
    restart();
    EXPECT_THAT(titles(), ElementsAre("Loft", "General"));
}

TEST_F(Conversations, ClosingTheSelectedTabSelectsItsNeighbourButNeverTheParty)
{
    confirm_join(Key::Party{}, events::party_slot);
    open_and_join("Den", 1);
    open_and_join("Loft", 2);
    select_tab(view(), 2);
    close_tab(2);
    EXPECT_EQ(selected_tab().title, "Loft");
    close_tab(2);
    EXPECT_EQ(selected_tab().title, "General");

    close_tab(0);
    chat(events::RemovedFromChannel{{}, events::party_slot});
    EXPECT_FALSE(sc2_ui().selected_channel());
    open_and_join("Den", 1);
    EXPECT_EQ(selected_tab().title, "Den");
}

TEST_F(Conversations, RefusesASeventhChannelAndAnOverlongName)
{
    open_conversation(view(), Key::Private{std::string(32, 'x')});
    EXPECT_THAT(last_line(), testing::EndsWith("Channel names can have at most 31 characters."));
    window().frame();
    EXPECT_THAT(last_line(), testing::EndsWith("Not sent: " + std::string(32, 'x')));

    confirm_join(Key::Party{}, events::party_slot);
    for (std::uint32_t id = 1; id <= 6; ++id)
        open_conversation(view(), Key::Club{id});
    EXPECT_THAT(worker().take<Join>(), SizeIs(5));
    EXPECT_THAT(last_line(), testing::EndsWith("You can be in 6 channels at once. Close one to join another."));
}

TEST_F(Conversations, ChannelIsLeftIfItsTabWasClosedBeforeTheJoin)
{
    open_conversation(view(), Key::Private{"Den"});
    close_tab(1);
    EXPECT_THAT(worker().take<Leave>(), IsEmpty());
    confirm_join(Key::Private{"Den"}, 3);
    EXPECT_THAT(worker().take<Leave>(), ElementsAre(Field(&Leave::slot, 3)));
    EXPECT_THAT(titles(), ElementsAre("General"));
}

TEST_F(Conversations, RefusedTabIsRemovedWithItsNoticeEvenAfterAMove)
{
    open_conversation(view(), Key::Public{1030});
    chat(events::JoinFailed{Key::Public{1030}, 10000});
    EXPECT_THAT(view().warning_notice.value().message, testing::StartsWith("Could not join Protoss Strategy: "));

    move_tab(view(), {1, 0});
    acknowledge_notice();
    EXPECT_FALSE(view().warning_notice);
    EXPECT_THAT(titles(), ElementsAre("General"));
}

TEST_F(Conversations, UnansweredJoinTimesOutButALateConfirmationCounts)
{
    open_conversation(view(), Key::Private{"Den"});
    chat(events::NoChange{});
    advance(14900ms);
    EXPECT_FALSE(view().warning_notice);
    advance(50ms);
    EXPECT_EQ(view().warning_notice.value().message, "Could not join Den: Battle.net did not answer.");

    confirm_join(Key::Private{"Den"}, 1);
    EXPECT_FALSE(view().warning_notice);
    EXPECT_TRUE(selected_tab().joined());
}

TEST_F(Conversations, ChannelErrorsAreShownOneByOneAndGeneralReplacesTheLastTab)
{
    open_conversation(view(), Key::Private{"Den"});
    open_conversation(view(), Key::Private{"Loft"});
    chat(events::RemovedFromChannel{events::banned_reason, 0});
    chat(events::JoinFailed{Key::Private{"Den"}, 10000});
    chat(events::JoinFailed{Key::Private{"Loft"}, 10000});
    worker().take<Join>();
    for (auto const* told : {"You were banned from General.", "Could not join Den: ", "Could not join Loft: "}) {
        EXPECT_THAT(view().warning_notice.value().message, testing::StartsWith(told));
        acknowledge_notice();
    }
    EXPECT_FALSE(view().warning_notice);
    EXPECT_THAT(titles(), ElementsAre("General"));
    EXPECT_THAT(worker().take<Join>(), ElementsAre(Field(&Join::key, Key::general())));
}

TEST_F(Conversations, FailureWithoutATabIsShownAsAPlainNotice)
{
    close_tab(0);
    chat(events::WhisperFailed{"Kit", "nobody there"});
    EXPECT_EQ(view().warning_notice.value().message, "Could not whisper Kit: nobody there");
}

TEST_F(Conversations, RemovalIsReportedInTheTranscriptWhileTheGamesScreenIsOpen)
{
    view().games.entered = false;
    chat(events::RemovedFromChannel{{}, 0});
    EXPECT_FALSE(view().warning_notice);
    EXPECT_THAT(last_line(), testing::EndsWith("You were removed from General."));
    EXPECT_THAT(worker().take<Join>(), IsEmpty()) << "the service would only remove the user again";
}

TEST_F(Conversations, SignInFallbackReplacesTheTabOfAMissingChannel)
{
    open_conversation(view(), Key::Public{999});
    close_tab(0);
    restart();
    connect();
    EXPECT_THAT(titles(), ElementsAre("General"));
    EXPECT_THAT(view().preferences.load_open_channels(), ElementsAre(Key::general()));
}

TEST_F(Conversations, TabClosedDuringSignInStaysClosed)
{
    for (Key const& key : {Key(Key::Private{"Den"}), Key(Key::Public{1030})}) {
        open_conversation(view(), key);
        report(ClientEvent::Failed{"the line broke"});
        reconnect(view(), ProductKind::StarCraft2);
        close_tab(1);
        confirm_join(key, 0);
        EXPECT_THAT(titles(), ElementsAre("General"));
        EXPECT_THAT(worker().take<Leave>(), SizeIs(1));
    }
}

TEST_F(Conversations, TextTypedDuringSignInIsReportedWhenTabsAreRestored)
{
    open_and_join("Den", 1);
    close_tab(0);
    press_sign_out(view());
    press_sign_out(view());
    enter();
    window().type("before a command");
    begin_command(view(), window().window());
    window().key("escape");
    window().type("for General");
    open_conversation(view(), Key::Private{"Loft"});
    window().type("for ");

    report(ClientEvent::AccountGames{{account_id}});
    ASSERT_THAT(titles(), ElementsAre("Den"));
    window().frame();
    for (auto const* const report : {"Not sent to General: before a command", "Not sent to Loft: for"})
        EXPECT_TRUE(window().shows(report)) << report;
}

TEST_F(Conversations, TabOpenedOfflineIsJoinedByTheNextConnection)
{
    report(ClientEvent::Failed{"the line broke"});
    worker().take<SessionCommand::Connect>();
    open_conversation(view(), Key::Private{"Den"});
    reconnect(view(), ProductKind::StarCraft2);
    open_conversation(view(), Key::Private{"Loft"});

    EXPECT_THAT(worker().take<SessionCommand::Connect>().at(0).request.rejoin,
                ElementsAre(Key::general(), Key::Private{"Den"}));
    EXPECT_THAT(worker().take<Join>(), ElementsAre(Field(&Join::key, Key::Private{"Loft"})));
    EXPECT_THAT(sc2_ui().pending_joins, IsEmpty()) << "no timeout, since a web sign-in may take minutes";
}

TEST_F(Conversations, StoresNamesOnlyOfGroupsWithATab)
{
    for (std::uint32_t group = 1; group <= 3; ++group)
        chat(events::ClubDetails{.club_id = group, .name = "Found " + std::to_string(group)});
    EXPECT_THAT(view().preferences.load_group_names(), IsEmpty());
    open_conversation(view(), Key::Club{2});
    EXPECT_EQ(view().preferences.load_group_names(), (GroupNameMap{{2, "Found 2"}}));
    chat(events::ClubDetails{.club_id = 2, .name = "Night Owls"});
    EXPECT_EQ(view().preferences.load_group_names(), (GroupNameMap{{2, "Night Owls"}}));
}

} // namespace
} // namespace app
