/*
 * Runs a viewer on a store into which staged traffic is pushed, and checks how refreshing,
 * selecting, searching, pausing and clearing work together. Requests are numbered, so a summary
 * such as GET /3 identifies a record even after older ones were dropped and the indices shifted.
 * Several of the expected numbers rest on the limit of 512 records.
 */
#include "app/protocol_viewer/model/protocol_viewer.h"

#include "app/protocol_viewer/testing/staged_traffic.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace app::protocol_viewer {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The store comes from the base StagedTraffic, so it is built before the viewer and outlives it.
// The counter runs on across calls to arrive(), so its requests all differ.
struct ViewerModel : testing::Test, StagedTraffic {
    /// Captures requests for "/0", "/1" and so on, and refreshes the viewer.
    bool arrive(int count)
    {
        for (; count > 0; --count)
            http_request(fmt::format("/{}", requests++));
        return viewer.refresh();
    }

    std::string selected() const { return viewer.tree.record() ? viewer.tree.record()->summary : "nothing"; }
    auto const& shown() const { return viewer.records.rows.indices(); }
    bool slides() const { return viewer.records.rows.change_at({}) != nullptr; }

    int requests = 0;
    ProtocolViewer viewer{store};
};

TEST_F(ViewerModel, ShowsSamplesUntilTheFirstRecordThatCanBeRead)
{
    // Choosing the second sample must neither keep the samples nor hold the selection once a real
    // record arrives.
    viewer.select_record(1);
    unreadable();
    EXPECT_FALSE(viewer.refresh());
    EXPECT_THAT(viewer.records.services(), ElementsAre(ServiceCount{"Chat", 3}));

    EXPECT_TRUE(arrive(1));
    EXPECT_THAT(viewer.records.services(), ElementsAre(ServiceCount{"HTTP", 1}));
    EXPECT_EQ(selected(), "GET /0");
    EXPECT_FALSE(viewer.refresh());

    arrive(1);
    ProtocolViewer const second(store);
    EXPECT_EQ(second.records.size(), 2u);
    EXPECT_EQ(second.tree.record()->summary, "GET /0");
}

TEST_F(ViewerModel, SelectsNewRecordsUnlessAnOlderOneWasChosen)
{
    arrive(510);
    EXPECT_EQ(selected(), "GET /509");
    viewer.select_record(3);
    viewer.select_field(2);
    // 515 records are 3 too many, so /0 to /2 go, and /3 moves from index 3 to 0.
    arrive(5);
    EXPECT_EQ(viewer.records.size(), 512u);
    EXPECT_EQ(viewer.records[0].summary, "GET /3");
    EXPECT_EQ(selected(), "GET /3");
    EXPECT_EQ(viewer.tree.selected_index(), 2u);

    // Now /3 itself is dropped, so the newest record is selected. It isn't followed from there:
    // /516 arrives and /515 stays selected, until the user picks the newest record.
    arrive(1);
    EXPECT_EQ(selected(), "GET /515");
    arrive(1);
    EXPECT_EQ(selected(), "GET /515");
    viewer.select_record(511);
    arrive(600);
    EXPECT_EQ(selected(), "GET /1116");
}

TEST_F(ViewerModel, SelectsTheLastFieldIfANewRecordHasFewer)
{
    bgs_response(1000);
    viewer.refresh();
    viewer.navigate(Pane::Fields, "end");
    // An index kept from the long record could point past the end of a shorter one.
    viewer.tree.hovered_field = viewer.tree.selected_index() - 1;
    arrive(1);
    EXPECT_EQ(viewer.tree.selected(), &viewer.tree.fields().back());
    EXPECT_FALSE(viewer.tree.hovered_field);
}

TEST_F(ViewerModel, PauseAndClearChangeTheStoreButNotOtherViewersLists)
{
    arrive(2);
    ProtocolViewer other(store);
    // Neither viewer has read this request when the pause begins. Resuming brings it in, while the
    // one made during the pause doesn't appear.
    http_request("/before");
    viewer.toggle_pause();
    EXPECT_FALSE(arrive(1));
    EXPECT_TRUE(ProtocolViewer(store).paused());
    viewer.toggle_pause();
    EXPECT_EQ(selected(), "GET /before");

    viewer.clear_records();
    EXPECT_EQ(selected(), "nothing");
    EXPECT_THAT(store.records_since(), IsEmpty());
    for (auto const pane : {Pane::Records, Pane::Fields})
        for (auto const key : {"up", "down", "home", "end", "left", "right"})
            EXPECT_FALSE(viewer.navigate(pane, key)) << key;

    arrive(1);
    other.refresh();
    EXPECT_EQ(viewer.records.size(), 1u);
    // These are its two old records and the new one: /before was cleared from the store before
    // this viewer read it.
    EXPECT_EQ(other.records.size(), 3u);
}

TEST_F(ViewerModel, ASignOutEmptiesEveryListEvenAPausedOne)
{
    ProtocolViewer other(store);
    arrive(2);
    other.refresh();
    viewer.focus.search(Pane::Records).set_text("a name");
    viewer.records.set_filter("a name", {});
    viewer.toggle_pause();
    EXPECT_FALSE(viewer.refresh());

    store.forget_account();
    for (auto* const open : {&viewer, &other}) {
        EXPECT_TRUE(open->refresh());
        EXPECT_EQ(open->records.size(), 0u);
        EXPECT_FALSE(open->tree.record());
        EXPECT_FALSE(open->refresh());
    }
    EXPECT_EQ(viewer.focus.search(Pane::Records).text(), "");
    viewer.toggle_pause();
    arrive(1);
    // The filter went together with the search text, or "a name" would hide this request.
    EXPECT_THAT(shown(), ElementsAre(0));
}

TEST_F(ViewerModel, KeepsDecodedFieldsOnlyForTheOpenRecord)
{
    arrive(2);
    std::weak_ptr const newest = viewer.tree.record();
    viewer.refresh();
    EXPECT_EQ(viewer.tree.record(), newest.lock());
    viewer.select_record(0);
    EXPECT_TRUE(newest.expired());
    EXPECT_EQ(selected(), "GET /0");
}

TEST_F(ViewerModel, DropsOldRecordsAtTheStoresSizeLimit)
{
    for (int count = 0; count < 3; ++count) {
        // Each capture is 12 MiB: two make 24 MiB and stay, while a third pushes out the oldest.
        store.push(inspect::BgsCapture{.bytes = Bytes(12 << 20)});
        viewer.refresh();
    }
    EXPECT_EQ(viewer.records.size(), 2u);
    EXPECT_EQ(viewer.records.selected_index(), 1u);
}

TEST_F(ViewerModel, ASelectedServiceStaysListedWithoutRecords)
{
    arrive(1);
    viewer.records.toggle_service("HTTP", {});
    for (int count = 0; count < 512; ++count)
        native_join();
    viewer.refresh();
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_THAT(viewer.records.services(), ElementsAre(ServiceCount{"Chat", 512}, ServiceCount{"HTTP", 0}));
    viewer.records.toggle_service("HTTP", {});
    EXPECT_THAT(viewer.records.services(), ElementsAre(ServiceCount{"Chat", 512}));
    EXPECT_EQ(shown().size(), 512u);
}

TEST_F(ViewerModel, SearchAndServicesFilterTheListButKeepTheSelection)
{
    native_join();
    http_request("/Änderung");
    bgs_response(1);
    native_join();
    viewer.refresh();
    EXPECT_THAT(viewer.records.services(),
                ElementsAre(ServiceCount{"Chat", 2}, ServiceCount{"BGS · Account", 1}, ServiceCount{"HTTP", 1}));

    // " get" and "chat join" find nothing, because a line break and not a space separates the
    // texts that are searched.
    std::pair<char const*, std::vector<ui::RowId>> const searches[] = {
        {"OUTG", {1}}, {"incoming", {0, 2, 3}},  {"äND", {1}},      {"bgs", {2}},
        {" get", {}},  {"client::chat", {0, 3}}, {"chat join", {}}, {"", {0, 1, 2, 3}},
    };
    for (auto const& [text, passing] : searches) {
        viewer.records.set_filter(text, {});
        EXPECT_EQ(shown(), passing) << text;
    }

    viewer.records.toggle_service("HTTP", {});
    EXPECT_THAT(shown(), ElementsAre(1));
    EXPECT_EQ(viewer.records.selected_index(), 3u);
    // Picked services add up, and a record must pass the search as well: with HTTP and Chat
    // picked, "incoming" leaves 0 and 3, as request 1 is outgoing.
    viewer.records.toggle_service("Chat", {});
    viewer.records.set_filter("incoming", {});
    EXPECT_THAT(shown(), ElementsAre(0, 3));
    viewer.records.toggle_service("Chat", {});
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(ViewerModel, KeysMoveThroughTheShownRecords)
{
    arrive(13);
    viewer.records.set_filter("/1", {});
    struct Case {
        std::size_t from;
        char const* key;
        std::size_t to;
    };
    // The search shows 1, 10, 11 and 12. Record 5 is hidden, so Down goes from it to the first row
    // and Up to the last. At either end the key counts as used although nothing moves.
    constexpr Case cases[] = {{1, "down", 10}, {10, "up", 1}, {1, "up", 1},    {12, "down", 12},
                              {5, "down", 1},  {5, "up", 12}, {11, "home", 1}, {1, "end", 12}};
    for (auto const [from, key, to] : cases) {
        viewer.select_record(from);
        EXPECT_TRUE(viewer.navigate(Pane::Records, key));
        EXPECT_EQ(viewer.records.selected_index(), to) << key << " from " << from;
    }
    EXPECT_FALSE(viewer.navigate(Pane::Records, "left"));
}

TEST_F(ViewerModel, ReplacingTheRowsEndsTheirAnimation)
{
    arrive(5);
    viewer.records.set_filter("/1", {});
    viewer.tree.set_filter("method", {});
    ASSERT_TRUE(slides());
    ASSERT_TRUE(viewer.tree.rows.change_at({}));

    // The rows now stand for another record's fields, so a slide from the old ones would mix the
    // two.
    viewer.select_record(0);
    EXPECT_FALSE(viewer.tree.rows.change_at({}));
    viewer.clear_records();
    EXPECT_FALSE(slides());
}

} // namespace
} // namespace app::protocol_viewer
