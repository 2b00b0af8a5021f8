#include "core/session/network_thread.h"

#include "core/session/credential_cache.h"
#include "core/session/testing/test_client.h"
#include "system/files.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gmock/gmock.h>

namespace session {
namespace {

using Command = SessionCommand;

struct IdleThread : testing::Test {
    TestClient::Setup setup(ProductKind product)
    {
        return {
            .home = home.path(), .profile_file = folders::resources() / ServiceProfile::file_name, .product = product};
    }

    TemporaryFolder home;
    SecretBytes credential = SecretBytes::copy_of(as_bytes("minted")).value();
};

TEST_F(IdleThread, StoresACredentialUntilASignOutDeletesItAndTheCookie)
{
    CredentialCache cache(bgs::credential_cache_path(ProductKind::Warcraft3, home.as_home()));
    auto const cookie = home / "Ombrivantel/WC3/wc3-offline-cookie.bin";
    must(files::replace(cookie, as_bytes("cookie")));

    TestClient(setup(ProductKind::Warcraft3)).send(Command::InstallCredential{std::move(credential)});
    EXPECT_EQ(as_text(must(cache.load()).value().view()), "minted");

    TestClient client(setup(ProductKind::Warcraft3));
    client.send(Command::Disconnect{});
    client.send(Command::SendChat{"nobody hears this"});
    client.send(Command::SignOut{.epoch = 3});
    EXPECT_EQ(client.follow_connection(), "Offline");
    EXPECT_EQ(client.last_epoch, 3u);
    EXPECT_FALSE(must(cache.load()));
    EXPECT_FALSE(files::exists(cookie));
}

TEST_F(IdleThread, ReportsFailuresOfTheCredentialCache)
{
    create_directories(home / "Ombrivantel/web-credentials-S1.bin/inside");
    TestClient client(setup(ProductKind::Remastered));
    client.send(Command::InstallCredential{std::move(credential)});
    client.send(Command::SignOut{});
    EXPECT_THAT(client.follow_connection(), testing::MatchesRegex(".*replace failed.*delete failed.* Offline"));
}

TEST_F(IdleThread, ReportsAMissingProfileFieldAfterEachConnect)
{
    TestClient client(setup(ProductKind::StarCraft2));
    for (int attempt = 0; attempt < 2; ++attempt)
        EXPECT_THAT(client.connect(), testing::MatchesRegex(R"(Web \(.*front_door_host.*\) Offline)"));
}

} // namespace
} // namespace session
