/*
 * Checks the preferences through real files in a temporary folder. Most of the tests write raw
 * JSON, call the public methods and then look at the values returned or at the exact text of the
 * file. This pins down the stored format as well as the behaviour, including what happens to text
 * that the program would not have written itself.
 */
#include "app/preferences/preferences.h"

#include "system/files.h"
#include "system/testing/temporary_folder.h"

#include <gmock/gmock.h>

namespace app {
namespace {

using Key = sc2::ConversationKey;
using testing::ElementsAre;

struct StoredPreferences : testing::Test {
    // ASSERT_TRUE returns from the function it stands in, so it needs a void function. A failed
    // write is reported, but the calling test goes on.
    void write(std::string_view text) const { ASSERT_TRUE(files::replace(path, as_bytes(text))); }
    std::string read(std::string const& suffix = "") const
    {
        return files::read_text(path.string() + suffix).value_or("no such file");
    }

    // The order of the members matters: `path` is built from `home`, and `preferences` from
    // `path`. The folder object is destroyed last, after its users.
    TemporaryFolder home;
    Path path = home / "data/preferences.json";
    Preferences preferences{path.parent_path()};
};

TEST_F(StoredPreferences, TheFirstChangeCreatesFolderAndFile)
{
    EXPECT_TRUE(preferences.load_settings().show_chat_timestamps);
    preferences.save_setting(Setting::Timestamps, false);
    EXPECT_EQ(read(), "{\n  \"showChatTimestamps\": false\n}");
    EXPECT_FALSE(preferences.load_settings().show_chat_timestamps);
}

TEST_F(StoredPreferences, UnknownKeysAndTheirOrderSurviveAChange)
{
    // "zebra" appears twice: the first one fixes the position, the last one the value. The new
    // background key is appended at the end.
    write(R"({"zebra": 0, "liveUplinkEnabled": false, "apple": "é\t", "zebra": [1, {"a": -2.5}]})");
    preferences.save_setting(Setting::LiveUplink, true);
    preferences.save_chat_background(ProductKind::Warcraft3, 11);
    EXPECT_EQ(read(), R"({
  "zebra": [
    1,
    {
      "a": -2.5
    }
  ],
  "liveUplinkEnabled": true,
  "apple": "é\t",
  "chatBackgroundIndex.W3": 11
})");
}

TEST_F(StoredPreferences, UnreadableFilesAreRenamedAndNeverOverwritten)
{
    struct Case {
        std::string text, kept_as;
    };
    // The cases share one folder, so each expected suffix depends on the files that the earlier
    // cases left behind. The third text is valid JSON, but its 100,000 nested arrays are too deep.
    Case const cases[] = {
        {R"({"showChatTimestamps": false} and more)", ".unreadable"},
        {"[1, 2]", ".unreadable-2"},
        {R"({"a":)" + std::string(100'000, '[') + std::string(100'000, ']') + "}", ".unreadable-3"},
    };
    for (auto const& [text, kept_as] : cases) {
        SCOPED_TRACE(kept_as);
        write(text);
        // Loading alone renames nothing. The default is returned because the whole file is
        // rejected, even where it begins with a readable value.
        EXPECT_TRUE(preferences.load_settings().show_chat_timestamps);
        preferences.save_setting(Setting::LiveUplink, true);
        EXPECT_EQ(read(), "{\n  \"liveUplinkEnabled\": true\n}");
        // Compared inside EXPECT_TRUE, so that a failure doesn't print 200,000 brackets.
        EXPECT_TRUE(read(kept_as) == text);
    }
}

TEST_F(StoredPreferences, ValuesOfTheWrongKindReadAsTheirDefaults)
{
    // In turn one past the last row, a negative number, a fraction and a string. None is an
    // acceptable row, so the product falls back to the shared 5.
    for (std::string const invalid : {"12", "-1", "3.0", "\"3\""}) {
        SCOPED_TRACE(invalid);
        write(R"({"showJoinLeaveNotifications": "false", "chatBackgroundIndex": 5, "chatBackgroundIndex.W3": 11,
                  "chatBackgroundIndex.S1": )" +
              invalid + "}");
        auto const settings = preferences.load_settings();
        EXPECT_THAT(settings.chat_backgrounds, ElementsAre(5, 5, 11));
        EXPECT_TRUE(settings.show_join_leave_notifications);
    }
}

TEST_F(StoredPreferences, RestoresTheOpenChannels)
{
    struct Case {
        char const* name;
        char const* file;
        std::vector<Key> keys;
    };
    // In "odd lines", the '\r' is stripped and the second 1028 is a duplicate; of the others only
    // "club:+17" is accepted, as 17. In "older catalog", 1033 becomes 1028 and then coincides with
    // the second line.
    Case const cases[] = {
        {"nothing stored", "{}", {Key::Public{1028}}},
        {"odd lines",
         R"({"openChannels": "public:1028\r\nparty\nclub:+17\npublic:70000\nprivate:\npublic:1028\n"})",
         {Key::Public{1028}, Key::Club{17}}},
        {"older key", R"({"openChannels": 1, "homeChannels": "private:Den"})", {Key::Private{"Den"}}},
        {"older catalog", R"({"openChannels": "public:1033\npublic:1028"})", {Key::Public{1028}}},
        {"present catalog",
         R"({"openChannels": "public:1033", "publicChannelCatalogVersion": 1})",
         {Key::Public{1033}}},
        {"too many",
         R"({"openChannels": "club:1\nclub:2\nclub:3\nclub:4\nclub:5\nclub:6\nclub:7"})",
         {Key::Club{1}, Key::Club{2}, Key::Club{3}, Key::Club{4}, Key::Club{5}, Key::Club{6}}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        write(c.file);
        EXPECT_EQ(preferences.load_open_channels(), c.keys);
        // Where the version was missing, the first load has rewritten the file. The second must
        // read the same keys from the new form.
        EXPECT_EQ(preferences.load_open_channels(), c.keys) << "after the file was brought up to date";
        EXPECT_THAT(read(), testing::HasSubstr("\"publicChannelCatalogVersion\": 1"));
    }
}

TEST_F(StoredPreferences, StoresTheOpenChannelsOfEachAccount)
{
    write(R"({"openChannels": "private:Den", "openChannels.x": "club:1", "openChannels.8": 3,
              "openChannels.9": "club:1\nparty\nclub:1"})");
    // Stores the list for account 7 and as the common one. The next call names no account, so it
    // shortens only the common list and account 7 keeps both channels.
    preferences.save_open_channels(std::vector<Key>{Key::general(), Key::Private{"Den"}}, 7);
    preferences.save_open_channels(std::vector<Key>{Key::general()});
    EXPECT_THAT(preferences.load_open_channels(), ElementsAre(Key::general()));
    EXPECT_THAT(preferences.load_channels_by_account(),
                ElementsAre(testing::Pair(7, ElementsAre(Key::general(), Key::Private{"Den"})),
                            testing::Pair(8, testing::IsEmpty()), testing::Pair(9, ElementsAre(Key::Club{1}))));
}

TEST_F(StoredPreferences, ReadsOnlyValidGroupNames)
{
    // The last line for group 12 wins over the first. "+7" counts as 7, while -1, "x", the empty
    // name and the line without a tab are dropped.
    write(R"({"groupNames": "12\tAlpha\n+7\tBeta\n-1\tGamma\n7\t\nx\tDelta\n12 Alpha\n9\tA\tB\n12\tOmega"})");
    EXPECT_EQ(preferences.load_group_names(), (GroupNameMap{{7, "Beta"}, {9, "A\tB"}, {12, "Omega"}}));
}

TEST_F(StoredPreferences, LineBreaksInNamesAddNoEntries)
{
    // Stored as it is, this name would read back as two groups, 5 and 6. The tab may stay, since
    // only the first one on a line separates.
    preferences.save_group_name(5, "Five\n6\tSix");
    preferences.save_open_channels(std::vector<Key>{Key::Private{"Den\nclub:6"}});
    EXPECT_EQ(preferences.load_group_names(), (GroupNameMap{{5, "Five 6\tSix"}}));
    EXPECT_THAT(preferences.load_open_channels(), ElementsAre(Key::Private{"Den club:6"}));
}

} // namespace
} // namespace app
