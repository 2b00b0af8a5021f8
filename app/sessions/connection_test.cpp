#include "app/sessions/connection.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/sessions/game_cards.h"
#include "app/state/overlays.h"
#include "app/testing/scripted_client.h"
#include "core/capture/capture_store.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using session::ClientEvent;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Connect = SessionCommand::Connect;
using Key = ConversationKey;
using Card = ui::GameCardState;
using enum ProductKind;

struct Connection : testing::Test, ScriptedClient {
    /// Sends a worker's request for a web sign-in. Returns the receiver of the reply.
    Receiver<session::WebSignInReply> ask_for_sign_in(ProductKind product, std::optional<session::Epoch> epoch = {})
    {
        auto [reply, answer] = Reply<session::WebSignInReply>::open();
        ClientEvent::WebSignIn event{{std::move(reply), must(Url::parse("https://sign-in.example/")), false, product}};
        if (epoch)
            report_late({std::move(event), *epoch}, product);
        else
            report(std::move(event), product);
        return std::move(answer);
    }

    void report_late(ClientEvent event, ProductKind product = StarCraft2)
    {
        worker(product).send_as_stamped(std::move(event));
        advance(ControllerPump::tick_spacing);
    }

    ui::GameCardTexts card(ProductKind product = StarCraft2)
    {
        refresh_all_game_cards(view());
        return view().games.card_texts[product];
    }

    void click_card(ProductKind product)
    {
        view().games.mode = GamesScreenMode::Idle{};
        select_game(view(), product, view().now());
    }

    void sign_out()
    {
        press_sign_out(view());
        press_sign_out(view());
    }

    static ClientEvent::CredentialMinted minted_for(ProductKind product)
    {
        return {SecretBytes::copy_of(as_bytes("ticket")).value(), product};
    }
};

TEST_F(Connection, StartsOnlyStarCraftIIAndRestoresItsTabs)
{
    connect();
    open_conversation(view(), Key::Private{"Den"});
    open_conversation(view(), Key::Club{7});
    chat(sc2::chat::ClubDetails{.club_id = 7, .name = "Night Owls"});
    restart();

    auto const connects = worker().take<Connect>();
    ASSERT_THAT(connects, SizeIs(1));
    EXPECT_THAT(connects[0].request.rejoin, ElementsAre(Key::general(), Key::Private{"Den"}, Key::Club{7}));
    EXPECT_FALSE(connects[0].request.fresh_sign_in);
    EXPECT_THAT(tab_titles(sc2_ui()), ElementsAre("General", "Den", "Night Owls"));
    EXPECT_THAT(worker(Remastered).take<Connect>(), IsEmpty());
}

TEST_F(Connection, CardShowsProgressAndEntersOnceConnected)
{
    EXPECT_EQ(view().games.owned_count(), 0);
    report(ClientEvent::AccountGames{{account_id, "Mira#1234", std::vector<std::string>{"S2"}, 2}});
    report(ClientEvent::Stage{ConnectionStage::Native});
    EXPECT_EQ(card(), (ui::GameCardTexts{.account_name = "Mira",
                                         .stage_text = "Reaching the chat service",
                                         .stage_step = "Step 3 of 4",
                                         .region = 2,
                                         .card_state = Card::Connecting}));
    click_card(StarCraft2);
    EXPECT_TRUE(view().games.mode.is<GamesScreenMode::Idle>());

    connect();
    EXPECT_EQ(card(), (ui::GameCardTexts{.online_count = 2,
                                         .account_name = "Mira",
                                         .channel_name = "General",
                                         .region = 2,
                                         .card_state = Card::Connected}));
    click_card(StarCraft2);
    EXPECT_TRUE(view().games.mode.is<GamesScreenMode::Entering>());
}

TEST_F(Connection, StarCraftIICardIsShownIfOwnedGamesAreUnknown)
{
    connect({});
    EXPECT_EQ(view().games.owned_flags(), (PerProduct<bool>{true, false, false}));
    EXPECT_EQ(card().card_state, Card::Connected);
}

TEST_F(Connection, FailedFirstSignInCanBeRetriedFromTheCard)
{
    worker().take<Connect>();
    ask_for_sign_in(StarCraft2);
    report(ClientEvent::Failed{"Battle.net authentication was cancelled."});
    EXPECT_FALSE(sign_in_request());
    EXPECT_FALSE(view().warning_visible());
    EXPECT_EQ(card().card_state, Card::Unreachable);
    EXPECT_EQ(card().stage_text, "Battle.net authentication was cancelled");

    click_card(StarCraft2);
    click_card(StarCraft2);
    EXPECT_THAT(worker().take<Connect>(), SizeIs(1));
    EXPECT_EQ(card().card_state, Card::Connecting);
}

TEST_F(Connection, TheOtherGamesConnectOneAfterTheOther)
{
    connect({"W3", "S2", "S1", "Hero"});
    auto const connects = worker(Remastered).take<Connect>();
    ASSERT_THAT(connects, SizeIs(1));
    EXPECT_EQ(connects[0].request.authoritative_account_id, account_id);
    EXPECT_EQ(connects[0].request.authoritative_battle_tag, "Mira#1234");
    EXPECT_THAT(connects[0].request.rejoin, IsEmpty());
    EXPECT_THAT(worker(Warcraft3).take<Connect>(), IsEmpty());
    EXPECT_EQ(card(Warcraft3).card_state, Card::Idle);

    report(ClientEvent::Failed{"no way"}, Remastered);
    EXPECT_THAT(worker(Warcraft3).take<Connect>(), SizeIs(1));
    report(ClientEvent::AccountGames{{account_id}}, Warcraft3);
    EXPECT_FALSE(view().connecting_product);

    report(ClientEvent::Failed{"Classic AuthSession rejected: 3"}, Warcraft3);
    click_card(Warcraft3);
    EXPECT_TRUE(worker(Warcraft3).take<Connect>().at(0).request.fresh_sign_in);
}

TEST_F(Connection, BackgroundGameEventsDoNotAffectTheActiveGame)
{
    connect({"S2", "W3"});
    view().games.entered = true;
    overlays::open_settings(view());
    ask_for_sign_in(StarCraft2);

    report(ClientEvent::Stage{ConnectionStage::Web}, Warcraft3);
    report(ClientEvent::Stage{ConnectionStage::Game}, Warcraft3);
    report(ClientEvent::StatusLine{"slow"}, Warcraft3);
    report(ClientEvent::Failed{"gone"}, Warcraft3);
    EXPECT_TRUE(view().shell_overlay.is_open(ShellOverlay::Settings));
    EXPECT_TRUE(sign_in_request());
    EXPECT_FALSE(view().warning_visible());

    report(ClientEvent::Stage{ConnectionStage::Game});
    EXPECT_FALSE(sign_in_request());
}

TEST_F(Connection, QueuedConnectionKeepsOverlaysOpen)
{
    connect({"S2", "S1", "W3"});
    enter(Warcraft3);
    overlays::open_settings(view());
    report(ClientEvent::Failed{"no way"}, Remastered);
    EXPECT_THAT(worker(Warcraft3).take<Connect>(), SizeIs(1));
    report(ClientEvent::Stage{ConnectionStage::Web}, Warcraft3);
    EXPECT_TRUE(view().shell_overlay.is_open(ShellOverlay::Settings));
}

TEST_F(Connection, ALostConnectionAndAFailedReconnectEachRaiseOneNotice)
{
    connect();
    view().games.entered = true;
    report(ClientEvent::Failed{"the line broke"});
    report(ClientEvent::Stage{ConnectionStage::Offline});
    ASSERT_TRUE(view().warning_visible());
    EXPECT_EQ(window().read("warning-message"), "the line broke");

    reconnect(view(), StarCraft2);
    report(ClientEvent::Failed{"refused"});
    advance(1s);
    ASSERT_TRUE(view().warning_visible()) << "the old notice's closing must not hide the new one";
    EXPECT_EQ(window().read("warning-message"), "refused");

    reconnect(view(), StarCraft2);
    connect();
    EXPECT_FALSE(view().warning_visible());
    report(ClientEvent::Stage{ConnectionStage::Offline});
    EXPECT_EQ(window().read("warning-message"), "The connection to Battle.net was lost.");
}

TEST_F(Connection, FailureWhileEnteringIsShownUntilARefreshReconnects)
{
    connect();
    click_card(StarCraft2);
    report(ClientEvent::Failed{"the line broke"});
    window().advance(GamesScreenMode::Entering::length);
    EXPECT_TRUE(view().warning_visible());

    refresh_games(view());
    connect();
    EXPECT_FALSE(view().warning_visible());
}

TEST_F(Connection, LateEventsOfACancelledAttemptAreIgnored)
{
    auto const cancelled = worker().take<Connect>().at(0).epoch;
    ask_for_sign_in(StarCraft2);
    connection_action(view());
    EXPECT_THAT(worker().take<SessionCommand::Disconnect>(), SizeIs(1));
    EXPECT_FALSE(sign_in_request());

    report_late({ClientEvent::Stage{ConnectionStage::Done}, cancelled});
    report_late({ClientEvent::Failed{"cancelled"}, cancelled});
    EXPECT_EQ(connection_text(view().sc2_session().status).headline, "NOT CONNECTED");
    EXPECT_FALSE(view().connecting_product) << "the queue must not wait for a cancelled game";

    connection_action(view());
    EXPECT_THAT(worker().take<Connect>(), SizeIs(1));
}

TEST_F(Connection, RefreshRestartsEveryOwnedGame)
{
    connect({"S2", "W3"});
    report(ClientEvent::AccountGames{{account_id}}, Warcraft3);
    worker().take<Connect>();
    worker(Warcraft3).take<Connect>();

    refresh_games(view());
    EXPECT_EQ(view().games.refresh_total, 2);
    EXPECT_THAT(worker().take<SessionCommand::Disconnect>(), SizeIs(1));
    EXPECT_THAT(worker(Warcraft3).take<SessionCommand::Disconnect>(), SizeIs(1));
    EXPECT_THAT(worker(Remastered).take<SessionCommand::Disconnect>(), IsEmpty());
    EXPECT_THAT(worker().take<Connect>(), SizeIs(1));
    EXPECT_FALSE(selected_tab().joined());

    connect({"S2", "W3"});
    EXPECT_THAT(worker(Warcraft3).take<Connect>(), SizeIs(1));
}

TEST_F(Connection, SigningOutTakesTwoPressesWithinThreeSeconds)
{
    connect();
    press_sign_out(view());
    advance(3s);
    press_sign_out(view());
    EXPECT_THAT(worker().take<SessionCommand::SignOut>(), IsEmpty());

    advance(2900ms);
    press_sign_out(view());
    for (auto const product : all_products)
        EXPECT_THAT(worker(product).take<SessionCommand::SignOut>(), SizeIs(1));
    EXPECT_EQ(view().games.severing.value().account_name, "Mira");
}

TEST_F(Connection, SignOutClearsAllAccountData)
{
    connect({"S2", "W3"});
    auto const old_epoch = worker().take<Connect>().at(0).epoch;
    inspect::capture_store().push(inspect::HttpCapture{.target = "/Mira"});
    chat(sc2::chat::Whisper{"Ilka", "psst"});
    chat(sc2::chat::ClubDetails{.club_id = 7, .name = "Night Owls", .from_membership_list = true});
    chat(sc2::chat::ClubInvitation{7});
    sc2_ui().inputs.composer->set_text("half a thought");
    view().session(Warcraft3).social.record_whisper({"Thrum"}, "zug", false, "7:00 PM");
    sign_out();

    report_late({ClientEvent::AccountGames{{account_id, "Mira#1234"}}, old_epoch});
    report_late({minted_for(Warcraft3), old_epoch});
    EXPECT_EQ(error_text(ask_for_sign_in(StarCraft2, old_epoch).try_receive().value()),
              CoreError(CoreError::Authentication, "Battle.net authentication was cancelled").to_string());
    EXPECT_THAT(error_text(ask_for_sign_in(Warcraft3).try_receive().value()), testing::EndsWith("by sign-out"));
    EXPECT_FALSE(sign_in_request());

    EXPECT_FALSE(view().account.id);
    EXPECT_EQ(view().games.owned_count(), 0);
    EXPECT_THAT(worker(Warcraft3).take<SessionCommand::InstallCredential>(), IsEmpty());
    EXPECT_THAT(inspect::capture_store().records_since(), IsEmpty());
    for (auto const& session : view().sessions)
        EXPECT_THAT(session.social.conversations, IsEmpty());
    EXPECT_THAT(tab_titles(sc2_ui()), ElementsAre("General"));
    EXPECT_THAT(selected_tab().transcript.entries, IsEmpty());
    EXPECT_THAT(selected_tab().roster.rows, IsEmpty());
    EXPECT_THAT(sc2_ui().groups.records, IsEmpty());
    EXPECT_THAT(view().preferences.load_group_names(), IsEmpty());
    EXPECT_THAT(sc2_ui().pending_invitations, IsEmpty());
    EXPECT_EQ(sc2_ui().inputs.composer->text(), "");

    auto const request = worker().take<Connect>().at(0).request;
    EXPECT_TRUE(request.fresh_sign_in);
    EXPECT_FALSE(request.authoritative_account_id);
    report(minted_for(Warcraft3));
    EXPECT_THAT(worker(Warcraft3).take<SessionCommand::InstallCredential>(), SizeIs(1))
        << "the next account needs its credential";
}

TEST_F(Connection, SignOutReportsACredentialThatCouldNotBeDeleted)
{
    connect();
    sign_out();
    report_late({ClientEvent::Failed{"read-only folder"}, worker().take<SessionCommand::SignOut>().at(0).epoch});
    EXPECT_TRUE(view().warning_visible());
    EXPECT_EQ(view().warning_notice->title, "SIGN OUT");
    EXPECT_TRUE(view().sc2_session().status.under_way());
}

TEST_F(Connection, RetriesAndSignInWindowsAreQueued)
{
    connect({"S2", "S1", "W3"});
    report(ClientEvent::Failed{"no way"}, Remastered);
    worker(Remastered).take<Connect>();
    ask_for_sign_in(Warcraft3);

    click_card(Remastered);
    EXPECT_THAT(worker(Remastered).take<Connect>(), IsEmpty());
    EXPECT_EQ(card(Remastered).card_state, Card::Idle);
    ask_for_sign_in(StarCraft2);
    EXPECT_EQ(sign_in_request()->product, Warcraft3);

    report(ClientEvent::Stage{ConnectionStage::Game}, Warcraft3);
    EXPECT_EQ(sign_in_request()->product, StarCraft2);
    report(ClientEvent::AccountGames{{account_id}}, Warcraft3);
    EXPECT_THAT(worker(Remastered).take<Connect>(), SizeIs(1));
}

TEST_F(Connection, NextAccountConnectsWithItsOwnCredentials)
{
    connect({"S2", "S1", "W3"});
    sign_out();
    worker(Warcraft3).take<Connect>();
    report(minted_for(Warcraft3));
    connect({"S2", "S1", "W3"});
    EXPECT_EQ(card(Warcraft3).card_state, Card::Idle);

    report(ClientEvent::Failed{"credential cache write failed"}, Warcraft3);
    EXPECT_FALSE(view().warning_visible());
    report(ClientEvent::AccountGames{{account_id}}, Remastered);
    EXPECT_FALSE(worker(Warcraft3).take<Connect>().at(0).request.fresh_sign_in);
}

TEST_F(Connection, WhispersAreKeptUntilAnotherAccountSignsIn)
{
    connect();
    chat(sc2::chat::Whisper{"Ilka", "psst"});
    auto const& social = view().sc2_session().social;

    refresh_games(view());
    connect();
    EXPECT_EQ(social.unread_total(), 1);

    refresh_games(view());
    connect({"S2"}, account_id + 1);
    EXPECT_THAT(social.conversations, IsEmpty());
}

} // namespace
} // namespace app
