/*
 * Builds dumps of a single type from hex digits and checks the decoded description or the exact
 * error message. `dump_of` lays out the image and its indexes, so the offsets in the string
 * records below depend on the order in which it appends the parts.
 */
#include "core/games/sc2/metadata/dump.h"

#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2 {
namespace {

/// A dump of one type: the names from byte 1 on, then the string record, then the type's record.
MetadataDump dump_of(std::string_view record, std::string_view string_record = "")
{
    using namespace std::string_view_literals;
    // "Pick" starts at byte 1, "yes" at 6 and the invalid UTF-8 at 10. The `sv` suffix keeps the
    // embedded NULs, at which a plain character pointer would end.
    MetadataDump dump{.image = to_bytes("\0Pick\0yes\0\xFF\0"sv), .string_region_start = 1};
    auto const add = [&](std::string_view digits, MetadataDump::Ends& ends) {
        auto const start = dump.image.size();
        append(dump.image, hex(digits));
        ends[start] = dump.image.size();
        return start;
    };
    // The names take 12 bytes, so no record starts at 0, which is free to mean "none".
    dump.string_offsets = {string_record.empty() ? 0 : add(string_record, dump.string_record_ends)};
    dump.record_offsets = {add(record, dump.record_ends)};
    return dump;
}

TEST(MetadataDumps, ProvideTypesWithRangesMembersAndNames)
{
    // After the kind 06, 00 is i8, 82 is width 2 without its top bit, and ff 02 is the range -1 to
    // 2. 01 02 counts two members, whose values are ff and 02 and whose types are 7 and 9. The
    // second member gets no name.
    auto const metadata =
        must(dump_of("06 00 82 ff 02 01 02 ff 02 00000007 00000009", "00000001 00000006").to_metadata());
    NativeTypeDescription const choice{
        .name = "Pick",
        .kind = NativeTypeKind::Choice,
        .range = BsnRange{BsnRange::Encoding::BitWidth, 2, -1, 2},
        .members = {{-1, 7, "yes"}, {2, 9}},
    };
    EXPECT_EQ(*must(metadata.type_by_id(must(metadata.type_id_named("pick")))), choice);

    auto const dense_struct = must(dump_of("ce 02 01 fffe ffff 00000001 00000002").parse_type_description(0));
    EXPECT_TRUE(dense_struct.obfuscated);
    EXPECT_EQ(dense_struct.members, (std::vector<NativeMember>{{-2, 1}, {-1, 2}}));

    auto const fixed_array = must(dump_of("81 01 ff 00000004").parse_type_description(0));
    EXPECT_EQ(fixed_array.range, (BsnRange{BsnRange::Encoding::Fixed, 0, 255, 255}));
    EXPECT_EQ(fixed_array.element_type, 4u);
}

TEST(MetadataDumps, RefuseInvalidContent)
{
    struct Case {
        char const* record;
        char const* string_record;
        char const* problem;
    };
    // 000f4241 is 1000001, one more than allowed. The string offset 00000010 is byte 16, after 12
    // bytes of names and 4 of string record: it hits the type's own record, the last byte of the
    // image, which no NUL follows.
    constexpr Case cases[] = {
        {"", "", "dump record for type 0 is empty"},
        {"11", "", "unknown BSN type tag 17"},
        {"45 00", "", "Bool dump record for type 0 has 1 unparsed bytes"},
        {"10 000000", "", "u32 metadata is truncated"},
        {"09 01", "", "integer-range control byte is missing"},
        {"09 08 00", "", "unknown BSN integer encoding 8"},
        {"09 03 08 0000 00", "", "integer metadata is truncated"},
        {"07 01 01 00 01 02", "", "unsupported indexed-type count encoding 2"},
        {"07 01 01 00 01 05 000f4241", "", "indexed-type count is unreasonable"},
        {"87 05 20 00000000 ffffffff", "", "indexed-type count is unreasonable"},
        {"05", "000000010000", "string record for type 0 is not u32-aligned"},
        {"05", "00001000", "dump-string offset is outside the string region"},
        {"05", "0000000a", "dump string is not valid UTF-8"},
        {"05", "00000010", "dump string is not NUL-terminated"},
    };
    for (auto const& c : cases)
        EXPECT_EQ(error_text(dump_of(c.record, c.string_record).to_metadata()),
                  std::string("metadata error: ") + c.problem);

    // The record is the last part of the image, so an end one byte later lies outside.
    auto broken_index = dump_of("05");
    broken_index.record_ends.begin()->second += 1;
    EXPECT_EQ(broken_index.to_metadata().error().detail(), "dump record lies outside the image");
}

} // namespace
} // namespace sc2
