#include "core/games/sc2/chat/depot.h"

#include "core/games/sc2/chat/testing/chat_fixture.h"

#include <gmock/gmock.h>

namespace sc2::chat {
namespace {

using namespace std::string_view_literals;
using testing::ElementsAre;
using testing::MatchesRegex;

class Sc2Depot : public ChatFixture {
protected:
    Sc2Depot() : ChatFixture(realm::Residents::None) {}

    /// An item whose hash is 01 02 03, followed by `rest` in every byte.
    static CacheStreamItem item(std::int32_t time, std::string_view usage_and_region, std::uint8_t rest = 0xAB)
    {
        // The handle starts with eight bytes of codes, four for the usage and four for the region.
        // The hash fills the other 32, which is why the URLs below expect `010203` and 29 more
        // bytes.
        CacheStreamItem item{time};
        item.content_handle.fill(rest);
        std::ranges::copy(std::string(usage_and_region) + "\1\2\3", item.content_handle.begin());
        return item;
    }

    void answer_with(http::Response depot, http::Response storage)
    {
        auto const held = stage();
        before_depot = [=, this](http::Incoming const& request) {
            std::string const host(http::find_header(request.headers, "Host").value());
            EXPECT_EQ(http::find_header(request.headers, "Accept-Encoding"), "identity");
            // The port is cut off, so that logged entries don't depend on it.
            asked_.push_back(host.substr(0, host.find(':')) + request.target);
            return host.starts_with("us.depot") ? depot : storage;
        };
    }

    Texts asked()
    {
        auto const held = stage();
        return asked_;
    }

    std::string fetch(std::vector<CacheStreamItem> const& items)
    {
        auto const content = fetch_depot_content(profile, items, "test");
        return content ? std::string(as_text(*content)) : content.error().detail();
    }

    CacheStreamItem const usual = item(1, "xml\0\0\0US"sv);

private:
    Texts asked_;
};

TEST_F(Sc2Depot, FetchesTheNewestItemFromTheDepotOrElseFromStorage)
{
    answer_with({.status = 404}, {.body = to_bytes("stored")});
    // Two items share the highest time, 9, and the later one wins. The time of -5 must compare as
    // negative. Zero bytes are dropped wherever they stand, so `X\0ml` becomes `Xml`.
    EXPECT_EQ(fetch({item(9, "xml\0\0\0US"sv, 1), item(9, "X\0ml\0U\0S"sv), item(-5, "xml\0\0\0US"sv, 2)}), "stored");
    EXPECT_THAT(asked(), ElementsAre(MatchesRegex("us.depot.localhost/010203(ab){29}.Xml"),
                                     MatchesRegex("us.storage.localhost/01/02/03/010203(ab){29}.Xml")));

    answer_with({.body = to_bytes("served")}, {.status = 500});
    EXPECT_EQ(fetch({usual}), "served");
    // Two requests come from the first download and one from this one, since a depot that answers
    // spares the storage.
    EXPECT_EQ(asked().size(), 3);
}

TEST_F(Sc2Depot, InvalidContentHandleSendsNoRequest)
{
    answer_with({}, {});
    EXPECT_EQ(fetch({}), "Battle.net test catalog error: Battle.net returned an empty catalog");
    EXPECT_EQ(fetch({item(1, "/../\0\0US"sv)}), "Battle.net test catalog error: content handle has an invalid usage");
    // A region needs plain characters and at least one of them; the second code has four zero
    // bytes there.
    for (auto const codes : {"xml\0a.b/"sv, "xml\0\0\0\0\0"sv})
        EXPECT_EQ(fetch({item(1, codes)}), "Battle.net test catalog error: content handle has an invalid region");
    EXPECT_THAT(asked(), testing::IsEmpty());
}

TEST_F(Sc2Depot, ReportsTheStorageFailureIfBothDownloadsFail)
{
    answer_with({.status = 404}, {.status = 503});
    EXPECT_THAT(fetch({usual}), MatchesRegex(".*: could not download https://us.storage.*xml: HTTP 503"));

    // One byte more than 1 MiB turns a successful answer into a read error.
    answer_with({.status = 404}, {.body = Bytes((1 << 20) + 1)});
    EXPECT_THAT(fetch({usual}), MatchesRegex(".*: could not read https://us.storage.*"));

    profile.set(service_field::trusted_roots, "");
    EXPECT_THAT(fetch({usual}), MatchesRegex(".*: could not download https://us.storage.*certificate.*"));

    profile.set(service_field::depot_host_suffix, "");
    EXPECT_THAT(fetch({usual}), testing::HasSubstr("depot_host_suffix"));
}

} // namespace
} // namespace sc2::chat
