#include "core/games/scr/probe.h"

#include "realm/testing/quiet_realm.h"
#include "system/strings.h"
#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace scr {
namespace {

using testing::MatchesRegex;

TEST(ClassicEdgeProbe, ReportsTheResponseOrErrorOfEachVariant)
{
    realm::QuietRealm quiet;
    auto const profile = quiet.realm->profile();
    auto const port = must(must(ServiceProfile::read(quiet.realm_folder / "ports.conf")).port({"classic_edge"}));
    classic::ClassicHandoff const edge{realm::host::classic_edge, port, "/x/S1/v2/rpc/client?key=secret",
                                       *SecretBytes::copy_of(hex("01"))};

    auto const report = probe_classic_edge(edge, profile, 60s, secure_random());
    auto const line = [](std::string const& label, std::string const& path, std::string const& answer) {
        return MatchesRegex(fmt::format(R"(\[S1\]   probe {:<40} {} -> HTTP/1.1 {})", label, path, answer));
    };
    constexpr auto granted = R"(101 Switching Protocols \| Upgrade: websocket \| .*=)";
    std::string const bare = "/S1/v2/rpc/client";
    EXPECT_THAT(strings::split(report, '\n'),
                testing::ElementsAre("", line("as we ask now", "/x" + bare, granted),
                                     line("Host without the default port", "/x" + bare, granted),
                                     line("the capture's route", bare, granted),
                                     line("the capture's route, Host without port", bare, granted),
                                     line("with the Front channel's subprotocol", "/x" + bare, "400 .*0"),
                                     line("with an Origin header", "/x" + bare, granted),
                                     line("the site root", "/", "404 .*0")));

    EXPECT_THAT(probe_classic_edge(edge, ServiceProfile(), 60s, secure_random()),
                MatchesRegex("(\n[^\n]* -> <could not ask: [^\n]*certificate[^\n]*>){7}"));
}

} // namespace
} // namespace scr
