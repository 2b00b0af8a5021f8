#include "core/session/testing/test_client.h"
#include "system/files.h"
#include "system/process.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using Command = SessionCommand;

constexpr auto patience = 120s;
constexpr auto by_the_web = "Web web-sign-in minted-S1 minted-W3 account Game Native Chat Done";
constexpr auto by_the_cache = "Web minted-S1 minted-W3 account Game Native Chat Done";

Process start_realm(Path const& folder)
{
    auto realm = must(Process::start({
        .program = folders::executable().parent_path() / "ombrivantel-realm",
        .arguments = {folder},
        .output = ::Command::Output::Piped,
    }));
    EXPECT_EQ(must(realm.read_line(patience)), folder / ServiceProfile::file_name);
    return realm;
}

void expect_to_be_heard(TestClient& speaker, TestClient& listener, std::string const& text)
{
    speaker.say(" " + text + "\n");
    for (auto* const client : {&speaker, &listener})
        client->await<sc2::chat::Message>([&](auto const& message) { return message.body == text; });
}

TEST(EndToEnd, TwoUsersChatThroughTheRealmsProgram)
{
    TemporaryFolder const folder;
    auto realm = start_realm(folder / "realm");
    auto const setup = [&](std::string const& name) {
        return TestClient::Setup{folder / name, folder / "realm" / ServiceProfile::file_name, name};
    };
    auto const credential_file = folder / "Mira" / "Ombrivantel" / "web-credentials-S2.bin";

    ASSERT_EQ(TestClient(setup("Mira")).connect(), by_the_web);
    EXPECT_TRUE(files::exists(credential_file));

    TestClient mira(setup("Mira"));
    TestClient juno(setup("Juno"));
    ASSERT_EQ(mira.connect(), by_the_cache);
    ASSERT_EQ(juno.connect(), by_the_web);
    EXPECT_THAT(mira.account.battle_tag.value(), testing::StartsWith("Mira#"));
    expect_to_be_heard(mira, juno, "Good hunting, Juno");
    expect_to_be_heard(juno, mira, "Und dir erst! ✦");

    realm.kill();
    must(realm.wait(patience));
    for (auto* const client : {&mira, &juno})
        EXPECT_THAT(client->follow_connection(), testing::MatchesRegex(R"(\(.+\) Offline)"));
    realm = start_realm(folder / "realm");
    for (auto* const client : {&mira, &juno})
        ASSERT_EQ(client->connect({.authoritative_account_id = client->account.account_id}), by_the_cache);
    expect_to_be_heard(mira, juno, "Back again");

    mira.send(Command::SignOut{});
    EXPECT_EQ(mira.follow_connection(), "Offline");
    EXPECT_FALSE(files::exists(credential_file));
    EXPECT_EQ(mira.connect(), by_the_web);

    realm.terminate();
    EXPECT_EQ(must(realm.wait(patience)), 0);
}

TEST(EndToEnd, ASecondRealmInOneFolderTakesOverOnceTheFirstEnds)
{
    TemporaryFolder const folder;
    auto const profile_file = folder / "realm" / ServiceProfile::file_name;
    auto first = start_realm(folder / "realm");
    auto const profile = must(files::read_text(profile_file));
    auto const second = start_realm(folder / "realm");
    EXPECT_EQ(must(files::read_text(profile_file)), profile);

    first.terminate();
    must(first.wait(patience));
    TestClient client({folder / "home", profile_file});
    for (Deadline const deadline(patience); !client.connect().ends_with("Done"); std::this_thread::sleep_for(50ms))
        ASSERT_GT(deadline.remaining(), 0s);
}

} // namespace
} // namespace session
