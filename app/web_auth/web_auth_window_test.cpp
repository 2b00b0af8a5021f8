#include "app/web_auth/web_auth_window.h"

#include "system/testing/results.h"
#include "system/testing/tools.h"

#include <gtest/gtest.h>

namespace app {
namespace {

/// The reply to a sign-in request when `program` runs in place of the sign-in window.
std::string outcome_with(Command const& program, bool dropped_at_once = false)
{
    auto [reply, answer] = Reply<session::WebSignInReply>::open();
    std::optional<WebAuthWindow> window;
    window.emplace(session::WebSignInRequest{std::move(reply), must(Url::parse("https://login.localhost"))}, program);
    if (dropped_at_once)
        window.reset();
    auto const outcome = answer.receive_within(hang_limit).value();
    window.reset();
    EXPECT_EQ(answer.receive().error(), NoMessage::Closed) << "there is only one answer";
    return outcome ? std::string(as_text(outcome->view())) : outcome.error().detail();
}

TEST(WebAuthWindow, AnswersOnceHoweverItsProgramEnds)
{
    EXPECT_EQ(outcome_with({"echo", {"ticket US-123"}}), "US-123");
    EXPECT_EQ(outcome_with({"echo", {"cancelled"}}), "Battle.net authentication was cancelled");
    EXPECT_EQ(outcome_with({"echo", {"failed No page today"}}), "No page today");
    EXPECT_EQ(outcome_with({"false"}), "Battle.net authentication window failed: it ended without an answer");
    EXPECT_EQ(outcome_with({"/missing"}),
              "Battle.net authentication window failed: /missing: No such file or directory (os error 2)");
    EXPECT_EQ(outcome_with({"sleep", {"600"}}, true), "Battle.net authentication was cancelled");
}

} // namespace
} // namespace app
