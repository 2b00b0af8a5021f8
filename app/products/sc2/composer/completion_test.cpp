/*
 * Tests which rows the popup offers, when a group search starts and how a whisper is split into
 * addressee and message. Most tests feed chat events to a scripted client and then compare the
 * rows, turned into short strings, with the expected ones in order.
 */
#include "app/products/sc2/composer/completion.h"

#include "app/products/sc2/actions/conversations.h"
#include "app/products/sc2/composer/people.h"
#include "app/sessions/deadlines.h"
#include "app/testing/scripted_client.h"
#include "system/overloaded.h"

#include <gmock/gmock.h>

namespace app::composer {
namespace {

namespace events = sc2::chat;
using testing::ElementsAre;
using testing::IsEmpty;
using Key = ConversationKey;

// Every test starts with a connected client.
struct Completion : testing::Test, ScriptedClient {
    Completion() { connect(); }

    /// Returns a short text for each row that the popup shows for the typed `text`.
    std::vector<std::string> offers(std::string_view text)
    {
        // Sets the text and runs the update directly, so neither focus nor a drawn frame is
        // needed.
        sc2_ui().inputs.composer->set_text(text);
        on_composer_text_changed(view());
        auto const* const popup = sc2_ui().completion.showing();
        if (!popup)
            return {};

        auto const in_short = Overloaded{
            [](PersonCompletion const& person) { return person.name + ": " + person.subtitle; },
            [](ChannelCandidate const& channel) {
                // Label and count appear only if present: "Owls, Clan, 3", but just "Protoss
                // Strategy" while its count is unknown.
                return channel.name + (channel.label.empty() ? "" : ", ") + std::string(channel.label) +
                       (channel.member_count ? ", " + std::to_string(*channel.member_count) : "");
            },
        };
        std::vector<std::string> rows;
        for (auto const& entry : popup->entries)
            rows.push_back(std::visit(in_short, entry));
        // The direct key comes last and is marked with "+", which tells it apart from the
        // suggestions.
        if (popup->direct_key)
            rows.push_back("+ " + popup->direct_key->text());
        return rows;
    }

    // Sets up one person for each relation: friends who are offline, away and available, somebody
    // who has whispered, and a member of the selected private channel.
    void meet_people()
    {
        chat(events::FriendsSnapshot{
            {{.name = "Abe#3", .presence = sc2::PresenceKind::Offline, .target = person_called("Abe#3")},
             {.name = "Big Bo", .presence = sc2::PresenceKind::Away, .target = person_called("Big Bo")},
             {.name = "Ilka#77", .presence = sc2::PresenceKind::Available, .target = person_called("Ilka#77")}}});
        chat(events::Whisper{"Aaron", "psst"});
        open_conversation(view(), Key::Private{"Den"});
        confirm_join(Key::Private{"Den"}, 1, {sample_member(3, "Big", "OWLS")});
    }
};

TEST_F(Completion, JoinOffersGroupsThenTheFullestChannels)
{
    chat(events::ClubDetails{
        .club_id = 1, .name = "Owls", .kind = 2, .member_count = 9, .online = 3, .from_membership_list = true});
    chat(events::ClubDetails{.club_id = 2, .name = "Of no kind", .from_membership_list = true});
    chat(events::ConferenceDirectory{{{.conference_id = 5, .channel_name_id = 1033}}});
    // Owls shows the 3 members online rather than all 9. The group of no kind is missing. The
    // directory is still incomplete, so the channel without a count stays, ahead of the one known
    // to have 0 members.
    EXPECT_THAT(offers("/join"), ElementsAre("Owls, Clan, 3", "Protoss Strategy", "Practice League, 0"));

    // The directory is now complete, which removes the channel without a count. Conferences 5 and
    // 6 share a channel name, so their members add up to 17.
    chat(events::ConferenceDirectory{{{.conference_id = 6, .channel_name_id = 1033}}, true});
    chat(events::ConferenceMemberCounts{{{5, 10}, {6, 7}}});
    EXPECT_THAT(offers("/join"), ElementsAre("Owls, Clan, 3", "Practice League, 17"));
}

TEST_F(Completion, TypedNameGetsAnExtraRowUnlessAlreadySuggested)
{
    // Both counts are unknown, so the names decide the order. "practice league" below resolves to
    // the suggested channel itself and gets no extra row, while "general" does, because its tab is
    // open and therefore not suggested.
    EXPECT_THAT(offers("/join PR"), ElementsAre("Practice League", "Protoss Strategy", "+ private:PR"));
    EXPECT_THAT(offers("/join practice league"), ElementsAre("Practice League"));
    EXPECT_THAT(offers("/join general"), ElementsAre("+ public:1028"));
    EXPECT_THAT(offers("/join +65535"), ElementsAre("+ public:65535"));
    EXPECT_THAT(offers("/join 65536"), ElementsAre("+ private:65536"));
    EXPECT_THAT(offers("/p"), IsEmpty());
}

TEST_F(Completion, GroupSearchStartsWhenTypingPauses)
{
    // This search would be due after 350 ms, but "owl" replaces it after 300 ms. The added space
    // leaves the argument unchanged, so the new deadline stands: nothing at 349 ms, the search at
    // 350 ms.
    offers("/join ow");
    advance(300ms);
    offers("/join owl");
    offers("/join owl ");
    meet_deadlines(view(), view().now() + 349ms);
    EXPECT_THAT(worker().take<SessionCommand::SearchClubs>(), IsEmpty());
    meet_deadlines(view(), view().now() + 350ms);
    EXPECT_EQ(worker().take<SessionCommand::SearchClubs>().at(0).name, "owl");

    // Group 9 has no details and gets no row. Birds stays although its name doesn't contain "owl",
    // because found groups skip the filter. The next query discards it.
    chat(events::ClubSearchResults{{8, 9}});
    chat(events::ClubDetails{.club_id = 8, .name = "Birds", .is_private = true});
    EXPECT_THAT(offers("/join owl"), ElementsAre("Birds, Private", "+ private:owl"));
    EXPECT_THAT(offers("/join owls"), ElementsAre("+ private:owls"));
}

TEST_F(Completion, PeopleAreSortedByRelationWithoutDuplicates)
{
    meet_people();
    // Friends who are online come first, then the offline friend, the current channel, other
    // channels and recent whispers. Ilka is both a friend and in General, yet has one row.
    EXPECT_THAT(offers("/w"),
                ElementsAre("Big Bo: Friend", "Ilka: Friend · General", "Abe: Friend · Offline — will deliver",
                            "Big: this channel", "Mira: General", "Aaron: Recent whisper"));
    // Mentions offer only members of the selected channel, so Ilka is missing. "owl" finds Big
    // through the "OWLS" of the member record.
    EXPECT_THAT(offers("hello @"), ElementsAre("Big: this channel", "Mira: this channel"));
    EXPECT_THAT(offers("hello @owl"), ElementsAre("Big: this channel"));
    EXPECT_THAT(offers("hello @ilka"), IsEmpty());
}

TEST_F(Completion, AWhisperIsSplitIntoPersonAndMessage)
{
    meet_people();
    struct Case {
        std::string_view argument;
        std::optional<Addressee> addressee;
        std::string_view message;
        bool matches_start = false;
    };
    // The longest fitting name wins, so "big bo" isn't Big with the message "bo". "lk" only
    // matches inside Ilka, hence `matches_start` is false. "Bi" fits both Big and Big Bo and has
    // no addressee. An unknown name becomes an addressee without a target.
    Case const cases[] = {
        {"big bo  how are you", {{"Big Bo", person_called("Big Bo")}}, "how are you", true},
        {"Big news", {{"Big", person_called("Big")}}, "news", true},
        {"lk hello", {{"Ilka#77", person_called("Ilka#77")}}, "hello"},
        {"Bi there", {}, "there"},
        {"Stranger#12", {{"Stranger#12"}}, "", true},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.argument);
        auto const split = split_whisper(sc2_ui(), view().sc2_session().social, c.argument);
        EXPECT_TRUE(split.addressee == c.addressee);
        EXPECT_EQ(split.message, c.message);
        EXPECT_EQ(split.matches_start, c.matches_start);
    }
}

TEST(FindIgnoringCase, ReturnsTheByteRangeOfTheFirstMatch)
{
    // "Är" takes three bytes, and the spaces around the needle are ignored. The Kelvin sign
    // matches "k" but takes three bytes itself, so the match runs from 4 to 9.
    EXPECT_EQ(find_ignoring_case("Ärger ärgert", " är "), (ByteRange{0, 3}));
    EXPECT_EQ(find_ignoring_case("the \u212Aelvin", "kel"), (ByteRange{4, 9}));
    EXPECT_FALSE(find_ignoring_case("Kit", "Kits"));
    // A needle of nothing but white space matches nowhere.
    EXPECT_FALSE(find_ignoring_case("Kit", " "));
}

} // namespace
} // namespace app::composer
