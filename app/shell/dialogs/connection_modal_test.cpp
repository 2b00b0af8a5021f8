/*
 * Follows the modal from a lost connection through the stages of a new attempt, a cancelled one, a
 * failure and a signed-out user. The fixture brings the client to the point where RECONNECT was
 * just pressed; the tests then report stages as the worker would and read the modal's text and the
 * commands sent.
 */
#include "app/testing/scripted_client.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using session::ClientEvent;
using testing::EndsWith;

/// The connection was lost, and the user has pressed RECONNECT.
class Reconnecting : public testing::Test, public ScriptedClient {
protected:
    Reconnecting() : ScriptedClient(Environment::Variables{{"OMBRIVANTEL_LEGACY_CONNECT", ""}})
    {
        connect();
        advance(2s);
        enter();
        report(ClientEvent::Stage{ConnectionStage::Offline});
        window().click("disconnect-reconnect");
        advance(500ms);
        // Removes the command sent by the click above, so that the tests count just their own.
        worker().take<SessionCommand::Connect>();
    }

    std::string modal() { return window().read("connection-modal"); }
};

TEST_F(Reconnecting, ModalShowsFourStepsAndThenCloses)
{
    std::pair<ConnectionStage, char const*> const stages[] = {
        {ConnectionStage::Web, "CONNECTING | Signing in to Battle.net. | Step 1 of 4 | CANCEL"},
        {ConnectionStage::Game, "CONNECTING | Finding your game account. | Step 2 of 4 | CANCEL"},
        {ConnectionStage::Native, "CONNECTING | Reaching the chat service. | Step 3 of 4 | CANCEL"},
        {ConnectionStage::Chat, "CONNECTING | Joining chat. | Step 4 of 4 | CANCEL"},
        {ConnectionStage::Done, "CONNECTED | You are connected. | CANCEL"},
    };
    for (auto const& [stage, words] : stages) {
        report(ClientEvent::Stage{stage});
        EXPECT_THAT(modal(), EndsWith(words));
    }
    // The modal stays up for a moment after the last stage, so that the user can read that it
    // worked.
    advance(1300ms);
    EXPECT_FALSE(window().has("connection-modal"));
}

TEST_F(Reconnecting, ButtonCancelsBeforeTheFirstStageAndRetriesAfterAFailure)
{
    window().click("connection-action");
    EXPECT_EQ(worker().take<SessionCommand::Disconnect>().size(), 1);
    EXPECT_THAT(modal(), EndsWith("NOT CONNECTED | Reconnect to chat. | RECONNECT"));

    window().click("connection-action");
    report(ClientEvent::Failed{"Nobody answers."});
    EXPECT_THAT(modal(), EndsWith("CONNECTION FAILED | Nobody answers. | RECONNECT"));
    EXPECT_FALSE(window().has("warning-modal"));
    window().click("connection-action");
    // One command comes from the retry before the failure and one from the retry after it.
    EXPECT_EQ(worker().take<SessionCommand::Connect>().size(), 2);
}

TEST_F(Reconnecting, SignedOutUserGetsAFreshSignIn)
{
    // The first click cancels the running attempt, so the single Connect taken below comes from
    // the second click.
    window().click("connection-action");
    view().sc2_session().status.signed_out = true;
    window().frame();
    EXPECT_THAT(modal(), EndsWith("SIGNED OUT | Sign in again to chat. | RECONNECT"));
    window().click("connection-action");
    EXPECT_TRUE(worker().take<SessionCommand::Connect>().at(0).request.fresh_sign_in);
}

} // namespace
} // namespace app
