/*
 * Checks what the dialog would show after events of the update engine. A table gives each event
 * with the answer, state and texts expected when it follows an offer, and a second test follows
 * the progress through several events. The expected texts are written out here, apart from the
 * installed version, which is read from a fresh status.
 */
#include "app/state/update_status.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using enum UpdateDialogState;
using News = UpdateNews;

// The size is 18 × 1024 × 1024 bytes, which has to be shown as "18.0 MB".
constexpr auto offer =
    R"({"kind":"available","version":"0.2.0","title":"Spring","notes":"# New\n\nFaster.","notes_format":"markdown","size":18874368})";

// The heading and the paragraph of the offer give "New | Faster.", so a comparison covers the
// bounds of the blocks as well as their texts.
std::string notes_of(UpdateStatus const& status)
{
    std::string joined;
    for (auto const& block : status.notes.blocks())
        joined += (joined.empty() ? "" : " | ") + block.text;
    return joined;
}

TEST(UpdateStatus, ShowsEachEventThatFollowsAnOffer)
{
    auto const installed = UpdateStatus::initial().detail;
    // Has to end the test if it fails, because the next line relies on the space before the
    // version.
    ASSERT_THAT(installed, testing::MatchesRegex("Installed [0-9.]+"));
    auto const running = " · installed" + installed.substr(installed.find(' '));
    auto const offered = "Version 0.2.0 · 18.0 MB" + running;
    auto const *kept = "New | Faster.", *unreadable = "The update service returned an unreadable response.";

    struct Case {
        std::string event;
        News news;
        UpdateDialogState state;
        std::string title, detail, notes;
    };
    // Failures differ only in the event and the reason. The installed version is back in the
    // detail, and the reason stands in place of the notes.
    auto const failure = [&](std::string event, std::string reason) {
        return Case{std::move(event), News::Answer, Failed, "Update failed", installed, std::move(reason)};
    };
    // Events that carry on with the offer keep its notes, and those that replace or withdraw it do
    // not. Without a "notes_format", "# plain" stays as it is written, and the size "big" counts
    // as none.
    Case const cases[] = {
        {R"({"kind":"checking"})", News::Pending, Checking, "Checking for updates…", installed,
         "Release notes will appear here when an update is found."},
        {R"({"kind":"available","version":"3","title":"","notes":" ","size":0})", News::Answer, Available,
         "Ombrivantel 3", "Version 3" + running, "No release notes were provided."},
        {R"({"kind":"available","version":"3","title":"{}","notes":"# plain","size":"big"})", News::Answer, Available,
         "{}", "Version 3" + running, "# plain"},
        {R"({"kind":"downloading","progress":0.42})", News::Answer, Downloading, "Downloading update…", "42 %", kept},
        {R"({"kind":"extracting","progress":1e300})", News::Answer, Extracting, "Verifying and extracting…", "100 %",
         kept},
        {R"({"kind":"ready"})", News::Answer, Ready, "Ready to install", "Relaunch to finish the update.", kept},
        {R"({"kind":"installing"})", News::Answer, Installing, "Installing update…",
         "Ombrivantel will close and start again.", kept},
        {R"({"kind":"installed"})", News::Answer, UpToDate, "Update installed", offered, kept},
        {R"({"kind":"not_found","message":"All new."})", News::Answer, UpToDate, "No update is available", installed,
         "All new."},
        {R"({"kind":"focus"})", News::Pending, Available, "Spring", offered, kept},
        {R"({"kind":"dismissed"})", News::Dismissal, Available, "Spring", offered, kept},
        {R"({"kind":"quit_requested"})", News::Quit, Available, "Spring", offered, kept},
        failure(R"({"kind":"error","message":"Bad signature."})", "Bad signature."),
        failure(R"({"kind":"error","message":")" + std::string(16'001, 'a') + "\"}", std::string(16'000, 'a') + "…"),
        failure(R"({"kind":"error"})", "The update could not be completed."),
        failure(R"({"kind":"paused"})", "The update service returned an unknown event."),
        failure(R"({"kind":"available","title":"No version"})", unreadable),
        failure(R"({"kind":"not_found"})", unreadable),
        failure(R"({"kind":7})", unreadable),
        failure(R"(["kind"])", unreadable),
        failure(R"({"kind":"ready")", unreadable),
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.event);
        // Each case gets a fresh status with the offer, so the order of the cases does not matter.
        auto status = UpdateStatus::initial();
        read_update_event(status, offer);
        EXPECT_EQ(read_update_event(status, c.event), c.news);
        EXPECT_EQ(status.state, c.state);
        EXPECT_EQ(status.title, c.title);
        EXPECT_EQ(status.detail, c.detail);
        EXPECT_EQ(notes_of(status), c.notes);
    }
}

TEST(UpdateStatus, ProgressStaysWithoutANumberAndIsResetByAnOffer)
{
    auto status = UpdateStatus::initial();
    read_update_event(status, R"({"kind":"downloading","progress":0.5})");
    // A null is no number, so the half from the event before has to stay.
    read_update_event(status, R"({"kind":"downloading","progress":null})");
    EXPECT_EQ(status.progress, 0.5f);
    read_update_event(status, offer);
    EXPECT_EQ(status.progress, 0);
}

} // namespace
} // namespace app
