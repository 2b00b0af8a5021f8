/*
 * Builds small presence updates from hex digits, feeds them to a PresenceStore and compares the
 * resulting views, lookups and error texts. The fixture registers the fields first, because the
 * store stops decoding an update at an unregistered handle. Updates accumulate: a field keeps its
 * value until a later update writes or clears it, so the order of the calls within a test matters.
 * The game info tests at the end also call the free parsing functions directly, without a store.
 */
#include "core/games/sc2/native/presence.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2 {
namespace {

namespace field = presence_field;
using Values = std::vector<std::pair<std::uint32_t, std::string_view>>;

// A handle without a decoder of its own. It counts as an account id only once it is announced with
// that type.
constexpr std::uint32_t custom_account_id = 0x70001;
// The time is stored plus 0x80000000: d9682f00 stands for 0x59682f00, which is 1'500'000'000.
// These two constants have no spaces because the trace test compares them with printed hex.
constexpr auto one_reading = "0000000005d9682f0000000009";
constexpr auto two_readings = "0000000082dafe48e200000009";

class Presence : public ::testing::Test {
protected:
    // Announces the handles without a fixed size, so each value in an update needs its own entry
    // in variable_sizes.
    Presence()
    {
        for (auto const handle : {field::second_program, field::away, field::busy, field::portrait, field::profile,
                                  field::toon, field::account_id, field::second_account_id, field::in_game,
                                  field::clan_tag, field::game_info, custom_account_id})
            store.register_fields({{{.handle = handle}}});
    }

    // Handles and sizes run in parallel, and the values lie end to end in field_data. A size
    // counts decoded bytes, not digits: "0000002a" adds 4.
    static PresenceUpdate update_of(std::uint32_t local, std::uint32_t master, Values const& values)
    {
        PresenceUpdate update{.local_presence_id = local, .master_presence_id = master, .online = true};
        for (auto const& [handle, digits] : values) {
            update.handles.push_back(handle);
            update.variable_sizes.push_back(hex(digits).size());
            append(update.field_data, hex(digits));
        }
        return update;
    }

    // A master id of 0 means that the update names only one id.
    PresenceView set(std::uint32_t id, Values const& values)
    {
        return must(store.apply_update(update_of(id, 0, values)));
    }

    // Sends no values, so the view shows what remains of the earlier updates.
    PresenceView clear(std::uint32_t id, std::uint32_t handle)
    {
        auto update = update_of(id, 0, {});
        update.cleared_handles = {handle};
        return must(store.apply_update(update));
    }

    PresenceStore store;
};

TEST_F(Presence, DecodesFieldsIntoAView)
{
    // The tag's length is 2 * 1 + 1 = 3, which covers " AB" before trimming. The first account id
    // is zero, so the second one supplies 42. The profile's extra byte ff is ignored, and the
    // portrait's halves 1234 and 5678 swap places.
    PresenceView const expected{ProfileAddress{3, 4}, ToonHandle{2, 0x5332, 1, 9}, "AB", 42,
                                0x5678'1234,          PresenceKind::Available};
    EXPECT_EQ(set(7, {{field::profile, "00000003 0000000000000004 ff"},
                      {field::toon, "02 00005332 00000001 0000000000000009"},
                      {field::clan_tag, "0101 204142"},
                      {field::account_id, "00000000"},
                      {field::second_account_id, "0000002a"},
                      {field::portrait, "12345678"}}),
              expected);
    EXPECT_EQ(store.presence_id_for_pair({3, 4}), 7u);
    EXPECT_EQ(store.presence_id_for_toon(*expected.toon), 7u);
    EXPECT_EQ(store.presence_id_for_primary(42), 7u);
    EXPECT_EQ(store.view_of(8), PresenceView{});

    // In turn: a second length byte above 1, a length of 1 for two bytes, only a space, invalid
    // UTF-8, and too few bytes for the length. Each replaces the stored tag, so an unreadable
    // value also removes the old text.
    for (auto const* no_text : {"0002 4142", "0001 4142", "0001 20", "0001 ff", "00"})
        EXPECT_EQ(set(7, {{field::clan_tag, no_text}}).text_value, std::nullopt) << no_text;
    EXPECT_EQ(set(7, {{field::clan_tag, "0101 410a42"}}).text_value, "A B");
    EXPECT_EQ(set(7, {{field::profile, "00000003"}}).id_pair, std::nullopt);
    // The lookup must forget the pair together with the view.
    EXPECT_EQ(store.presence_id_for_pair({3, 4}), std::nullopt);
}

TEST_F(Presence, LastWrittenFlagDeterminesTheKind)
{
    // Both flags carry the same update number, so the table order in presence_view.cpp decides.
    EXPECT_EQ(set(7, {{field::away, "01"}, {field::busy, "01"}}).view_kind, PresenceKind::Away);
    EXPECT_EQ(set(7, {{field::busy, "01"}}).view_kind, PresenceKind::Busy);
    EXPECT_EQ(set(7, {{field::in_game, "01"}}).view_kind, PresenceKind::InGame);
    // Two bytes don't count as a raised flag, so the person is no longer in a game and the busy
    // flag shows again.
    EXPECT_EQ(set(7, {{field::in_game, "0100"}}).view_kind, PresenceKind::Busy);
    // A lowered flag that is the newest hides the older raised busy flag. Clearing the field
    // removes it from the comparison, and busy counts again.
    EXPECT_EQ(set(7, {{field::away, "00"}}).view_kind, PresenceKind::Available);
    EXPECT_EQ(clear(7, field::away).view_kind, PresenceKind::Busy);

    EXPECT_EQ(set(7, {{field::second_program, "5332"}}).view_kind, PresenceKind::Busy);
    // The person goes offline although the update itself says online: clearing this field is
    // enough.
    EXPECT_EQ(clear(7, field::second_program).view_kind, PresenceKind::Offline);
}

TEST_F(Presence, InconsistentUpdateChangesNothing)
{
    // Gives one field a fixed size, so that of the two handles below only the clan tag takes a
    // size from the list. With a tag of 3 bytes, a consistent update has 1 + 3 = 4 bytes of data.
    store.register_fields({{{.handle = field::away, .fixed_size = 1}}});
    auto const refusal = [&](std::uint32_t id, std::size_t data_bytes, std::vector<std::uint16_t> sizes) {
        PresenceUpdate const update{id, 0, Bytes(data_bytes), {}, {field::away, field::clan_tag}, sizes, true};
        return store.apply_update(update).error().detail();
    };
    // Sizes and data agree here, so the missing id alone causes the refusal.
    EXPECT_EQ(refusal(0, 4, {3}), "presence update has no identity");
    EXPECT_EQ(refusal(7, 4, {}), "presence update omits a variable field size");
    EXPECT_EQ(refusal(7, 3, {3}), "presence update field data is shorter than announced: data_bytes=3, offset=1, "
                                  "field_handle=327684, field_size=3, handles=2, variable_sizes=1");
    EXPECT_EQ(refusal(7, 5, {3}), "presence update field sizes do not cover the payload: data_bytes=5, "
                                  "consumed_bytes=4, variable_sizes=1, consumed_variable_sizes=1");
    // The data fits, but the second size belongs to no field.
    EXPECT_TRUE(refusal(7, 4, {3, 7}).ends_with("variable_sizes=2, consumed_variable_sizes=1"));
    EXPECT_EQ(store.identity_of(7), std::nullopt);

    // An unregistered handle isn't an error. The portrait before it is kept, while the in-game
    // flag after it is dropped.
    auto const before_unknown_field = set(7, {{field::portrait, "00010000"}, {0x99999, "01"}, {field::in_game, "01"}});
    EXPECT_EQ(before_unknown_field.halves_word, 1u);
    EXPECT_EQ(before_unknown_field.view_kind, PresenceKind::Available);
}

TEST_F(Presence, IdsInOneUpdateBelongToOnePerson)
{
    // Links 8 with 5. The next two calls create 7 and link it with 9, and the last one joins both
    // groups through their common id 9.
    must(store.apply_update(update_of(8, 5, {{field::portrait, "00050000"}, {field::clan_tag, "000141"}})));
    set(7, {{field::portrait, "00070000"}});
    must(store.apply_update(update_of(7, 9, {})));
    auto const view = must(store.apply_update(update_of(8, 9, {})));

    // The newer portrait wins, and the tag survives from the group that had one.
    EXPECT_EQ(view.halves_word, 7u);
    EXPECT_EQ(view.text_value, "A");
    for (auto const id : {5, 7, 8, 9}) {
        EXPECT_EQ(store.identity_of(id), 7u);
        EXPECT_EQ(store.latest_presence_id(id), 8u);
    }
}

TEST_F(Presence, PersonWhoReturnsWithANewIdIsOnline)
{
    // The account id ties the two presence ids together. The profile is sent only under the old
    // id, so finding it under 7 shows that the merge carries fields over.
    auto farewell = update_of(9, 0, {{field::account_id, "0000002a"}, {field::profile, "00000003 0000000000000004"}});
    farewell.online = false;
    must(store.apply_update(farewell));

    EXPECT_EQ(set(7, {{field::account_id, "0000002a"}}).view_kind, PresenceKind::Available);
    EXPECT_EQ(store.identity_of(9), 7u);
    EXPECT_EQ(store.presence_id_for_primary(42), 7u);
    EXPECT_EQ(store.presence_id_for_pair({3, 4}), 7u);
}

TEST_F(Presence, FieldAnnouncementCanMergePeopleWithTheSameAccount)
{
    // Three separate people so far, because the store doesn't yet treat this field as an account
    // id.
    for (auto const id : {2, 3, 1})
        set(id, {{custom_account_id, "0000002a"}});
    store.register_fields({{{.handle = custom_account_id, .identifier = field::account_id_type}}});
    set(4, {});

    EXPECT_EQ(store.identity_of(2), 1u);
    EXPECT_EQ(store.identity_of(3), 1u);
    EXPECT_EQ(store.presence_id_for_primary(42), 1u);
}

TEST_F(Presence, LookupOfASharedProfileFallsBackToTheRemainingPerson)
{
    // Unlike an equal account id, an equal profile doesn't merge people, so the lookup has to
    // choose one.
    for (auto const id : {2, 1})
        set(id, {{field::profile, "00000003 0000000000000004"}});
    EXPECT_EQ(store.presence_id_for_pair({3, 4}), 2u);
    clear(2, field::profile);
    EXPECT_EQ(store.presence_id_for_pair({3, 4}), 1u);
}

TEST(GameInfoFields, HaveOneReadingForEachPossiblePadding)
{
    using Readings = std::vector<GameInfo>;
    // The same bytes read at two alignments. In the second reading, the server's 0x82 loses its
    // top bit and becomes 2, and the advert gains one and becomes 0x80000009.
    Readings const both{{130, 1'526'614'242, 9}, {2, 1'837'048'930, 2'147'483'657}};
    std::pair<char const*, Readings> const cases[] = {
        {one_reading, {{5, 1'500'000'000, 9}}},
        {two_readings, both},
        {"00 00000005 d3724e00 00000009", {{5, 1'400'000'000, 9}}},
        {"00 00000005 d3724dff 00000009", {}},
        {"00 00000005 f7359401 00000009", {}},
        {"00 00000005 59682f00 00000009", {}},
        {"80 00000005 d9682f00 00000009", {}},
        {"00 00000082 dafe48e2 000000f9", {{130, 1'526'614'242, 249}}},
        {"00000005 d9682f00 00000009", {}},
    };
    // The accepted times begin at exactly 1'400'000'000; one second less is refused, and so is
    // 2'000'000'001. A time without the added 0x80000000, a nonzero first byte or a length of 12
    // bytes also leaves no reading.
    for (auto const& [digits, readings] : cases)
        EXPECT_EQ(presence::game_info_candidates(hex(digits)), readings) << digits;

    auto const resolved = [&](std::uint64_t first, std::uint64_t second) {
        return presence::resolve_game_info(hex(two_readings), {{both[0].server(), first}, {both[1].server(), second}});
    };
    // The larger number decides between the readings. Equal nonzero numbers select the second, and
    // two zeros select none.
    EXPECT_EQ(resolved(5, 3), both[0]);
    EXPECT_EQ(resolved(3, 3), both[1]);
    EXPECT_EQ(resolved(0, 0), std::nullopt);
}

TEST_F(Presence, GamesAreListedOnceWithTheNewestServerFirst)
{
    EXPECT_EQ(store.find_game(9), std::nullopt);
    set(1, {{field::game_info, one_reading}});
    set(2, {{field::game_info, one_reading}});
    set(3, {{field::game_info, two_readings}});
    set(4, {{field::game_info, "00 00000082 dafe48e2 000000f9"}});

    // Person 3's bytes are ambiguous, but person 4 shows the server labelled 130, which settles
    // the reading. People 1 and 2 share one entry.
    EXPECT_EQ(store.advertised_games(),
              (std::vector<GameInfo>{{130, 1'526'614'242, 9}, {130, 1'526'614'242, 249}, {5, 1'500'000'000, 9}}));
    EXPECT_EQ(store.find_game(249), (GameInfo{130, 1'526'614'242, 249}));
    // Nobody advertises 77, so the result combines the requested advert with a known server.
    EXPECT_EQ(store.find_game(77), (GameInfo{5, 1'500'000'000, 77}));
}

TEST_F(Presence, PrintsGameInfoIfTheTraceVariableIsSet)
{
    // The new store replaces the fixture's, along with its registrations, so the field must be
    // announced again.
    store = PresenceStore(Environment(Environment::Variables{{"OMBRIVANTEL_PRESENCE_TRACE", ""}}));
    store.register_fields({{{.handle = field::game_info}}});

    ::testing::internal::CaptureStderr();
    set(7, {{field::game_info, one_reading}, {field::game_info, two_readings}, {field::game_info, "00"}});
    EXPECT_EQ(::testing::internal::GetCapturedStderr(),
              fmt::format("ombrivantel: presence 7 game info 13 bytes {} -> label=5 epoch=1500000000 advert=9\n"
                          "ombrivantel: presence 7 game info 13 bytes {} -> 2 alignments, adverts [9, 2147483657]\n"
                          "ombrivantel: presence 7 game info 1 bytes 00 -> not joinable\n",
                          one_reading, two_readings));
}

} // namespace
} // namespace sc2
