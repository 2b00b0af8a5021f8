#include "core/games/sc2/chat/catalogs.h"

#include "system/testing/results.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

TEST(Catalogs, UnusableEntriesAreSkippedAndTheLaterErrorTextWins)
{
    auto const texts = must(read_error_catalog(R"(
        <root xmlns:n="urn:n">
          <e id="1">first</e> <e id="1"> second&#xA0;</e>
          <deep><n:e id="+2">a &amp; <![CDATA[<b>]]></n:e></deep>
          <e id="3">before<e id="65535">inner</e>after</e>
          <e id="4"><b/>after an element</e> <e id="5"><!-- -->after a comment</e> <e id="6"> </e>
          <e id="-7">x</e> <e id="65536">x</e> <e id="8a">x</e> <e id="">x</e> <e id="+">x</e>
          <e n:id="9">x</e> <ee id="10">x</ee> <e>x</e>
        </root>)"));
    EXPECT_EQ(texts, (ErrorCatalog::Texts{{1, "second"}, {2, "a & <b>"}, {3, "before"}, {65535, "inner"}}));
}

TEST(Catalogs, ChannelsLoseTheirShardNumberAndTheEarlierNameWins)
{
    auto const catalog = must(read_public_channel_catalog(R"(
        <root>
          <e id="1002">%d</e> <e id="1002">Top %d Players</e>
          <e id="1000">General %d
          </e> <e id="1000">Again</e> <e id="999">No channel</e>
        </root>)"));
    EXPECT_EQ(catalog, (PublicChannelCatalog{{{"General", 1000}, {"Top %d Players", 1002}}}));
}

TEST(Catalogs, BadDocumentsAreRefusedWithTheirCause)
{
    std::pair<char const*, std::string> const cases[] = {
        {"<e id='1000'>\xff</e>", "catalog is not UTF-8: "},
        {"<e id='1000'>open", "catalog XML is invalid: "},
        {"<!DOCTYPE e [<!ENTITY a 'General'>]><e id='1000'>&a;</e>", "catalog XML is invalid: a document type"},
        {"<root/>", "catalog contains no "},
    };
    for (auto const& [document, cause] : cases) {
        EXPECT_THAT(error_text(read_error_catalog(document)),
                    testing::StartsWith("transport error: Battle.net error catalog error: " + cause));
        EXPECT_THAT(error_text(read_public_channel_catalog(document)),
                    testing::StartsWith("transport error: public-channel catalog error: " + cause));
    }
}

} // namespace
} // namespace sc2::chat
