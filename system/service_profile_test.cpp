#include "system/service_profile.h"

#include "system/files.h"
#include "system/folders.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

constexpr ServiceField host{"host"};

TEST(ServiceProfile, ReadsTheNamedFileOrElseTheUsersOrElseTheInstalledOne)
{
    TemporaryFolder const folder;
    auto const host_in = [](Environment const& environment) {
        return must(ServiceProfile::load(environment, folders::resources())).text_or_empty(host);
    };
    EXPECT_EQ(host_in(folder.as_home()), "");

    must(files::replace(folder / "Ombrivantel/service-profile.conf", as_bytes("# mine\r\n host = a=b#c \r\n")));
    EXPECT_EQ(host_in(folder.as_home()), "a=b#c");

    must(files::replace(folder / "named", as_bytes("host=named")));
    EXPECT_EQ(host_in(Environment({{"APPDATA", folder.path()}, {"OMBRIVANTEL_SERVICE_PROFILE", folder / "named"}})),
              "named");
}

TEST(ServiceProfile, TakesFieldsMissingInTheUsersFileFromTheInstalledFile)
{
    TemporaryFolder const folder;
    must(files::replace(folder / "ours/service-profile.conf", as_bytes("host=a\nadded=b\ntrusted_roots=roots.pem")));
    must(files::replace(folder / "ours/roots.pem", as_bytes("ours")));
    must(files::replace(folder / "Ombrivantel/service-profile.conf", as_bytes("host =")));

    auto const profile = must(ServiceProfile::load(folder.as_home(), folder / "ours"));
    EXPECT_EQ(profile.text_or_empty(host), "");
    EXPECT_EQ(profile.text_or_empty({"added"}), "b");
    EXPECT_EQ(must(profile.trust_roots()).pem, "ours");
}

TEST(ServiceProfile, ErrorsNameTheValueAndTheFile)
{
    TemporaryFolder const folder;
    auto const file = folder / "profile";
    EXPECT_THAT(error_text(ServiceProfile::read(file)),
                HasSubstr("could not read the service profile " + file.string()));
    must(files::replace(file, as_bytes("\nno value")));
    EXPECT_THAT(error_text(ServiceProfile::read(file)), HasSubstr("line 2 "));

    must(files::replace(file, as_bytes("host =\nbig = 0x10000\ntrusted_roots = roots.pem")));
    auto const profile = must(ServiceProfile::read(file));
    EXPECT_EQ(error_text(profile.text(host)), "\"host\" is missing in the service profile " + file.string());
    EXPECT_THAT(error_text(profile.port({"big"})), HasSubstr("\"big\" is not a port"));
    EXPECT_THAT(error_text(profile.bytes({"big"})), HasSubstr("\"big\" is not hexadecimal"));
    EXPECT_THAT(error_text(profile.trust_roots()), HasSubstr("\"trusted_roots\" names an unreadable file"));

    must(files::replace(folder / "roots.pem", as_bytes("beside the profile")));
    EXPECT_EQ(must(profile.trust_roots()).pem, "beside the profile");
}

} // namespace
