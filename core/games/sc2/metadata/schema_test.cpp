/*
 * Checks the schema parser and the metadata lookups built on it, mostly with tiny schemas written
 * inline. Text goes through parse_schema() into NativeMetadata, and the tests then query ids,
 * aliases, ranges and members or compare exact error texts. The built-in schema is checked against
 * fixed type ids, and fourcc_text() is tested on its own.
 */
#include "core/games/sc2/metadata/schema.h"

#include "core/games/sc2/metadata/metadata.h"
#include "system/testing/results.h"

#include <gtest/gtest.h>

namespace sc2 {
namespace {

// Keeps only the types of the parsed schema; its wire orders and constants play no part in these
// lookups.
NativeMetadata metadata_of(std::string_view text)
{
    return NativeMetadata(must(parse_schema(text)).types);
}

TEST(NativeSchema, AllowsRepeatedDefinitionsAndForwardReferences)
{
    auto const metadata = metadata_of(R"(
declared types 100
`Pair` (id 5) (Struct, Obfuscated)
- -2 `m_first`: `Name` = `Text` (Struct)
  - 0 `m_letters`: (String, 2..25 characters (5 bits))
- -1 `m_second`: `Text` (Struct)
  - 0 `m_letters`: (String, 2..25 characters (5 bits))
`Token` (id 101): alias of `Number`
`Number` (Integer -8..7 in 4 bits)  # a comment
`Nothing` (Struct): no members
)");
    // The lower-case spelling is deliberate: lookup by name ignores case.
    auto const text = must(metadata.type_id_named("text"));
    auto const& pair = *must(metadata.type_by_id(5));
    EXPECT_TRUE(pair.obfuscated && pair.dense);
    // The struct's range comes from its member indexes: -2..-1 has two values, so one bit is
    // enough. Both indexes are present in ascending order, which makes the struct dense.
    EXPECT_EQ(pair.range, (BsnRange{BsnRange::Encoding::BitWidth, 1, -2, -1}));
    EXPECT_EQ(must(metadata.resolve_alias(must(metadata.struct_field_named(5, "m_first")))), text);
    // Text is spelled out twice with the same content, and both places must lead to one type id.
    EXPECT_EQ(must(metadata.struct_field_named(5, "m_second")), text);
    // Token is an alias of Number, which is defined only on the following line.
    EXPECT_EQ(must(metadata.resolved_type(101))->range, (BsnRange{BsnRange::Encoding::BitWidth, 4, -8, 7}));
    // Text has no id in the schema, so the parser assigns one, which must not collide with the
    // declared 5 and 101.
    EXPECT_GT(text, 101u);
    // Name, Number, Nothing and also Token, as the substring search ignores case too.
    EXPECT_EQ(metadata.type_id_matches("N", NativeMetadata::NameMatch::Substring).size(), 4u);
}

TEST(NativeSchema, ErrorsContainTheLineNumber)
{
    constexpr std::pair<char const*, char const*> cases[] = {
        {"A (Struct)\n- 0 m: B", "2: B is defined nowhere"},
        {"A (Number)", "1: \"Number\" is no kind of type"},
        {"A (Integer 0..8 in 3 bits)", "1: 0..8 doesn't fit 3 bits"},
        {"A (Bool) really", "1: expected the end of the line, found \"really\""},
        {"A (Optional)", "1: the Optional has nothing in it"},
        {"A (Bool)\n- content: A", "2: the Bool above has no room for this part"},
        {"A (Struct)\n- 0 m: A\n  - 0 n: A", "3: no type is spelled out above this part"},
        {"A (Struct)\n- 0 m: A\n- 0 n: A", "3: 0 is used twice"},
        {"A (Enum 0..1 in 1 bit)\n- values: X 2", "2: 2 is outside the range of the Enum above"},
        {"A (Struct): members unknown\n- 0 m: A", "2: the struct above is marked \"members unknown\""},
        {"A (id 1) (Bool)\nB (id 1) (Bool)", "2: id 1 contradicts an earlier line"},
        {"A (Struct)\n- 0 m: (Bool)\nA (Struct)\n- 0 m: (Void)", "3: contradicts line 1"},
    };
    for (auto const& [text, problem] : cases)
        EXPECT_EQ(error_text(parse_schema(text)), std::string("metadata error: native schema line ") + problem);
}

TEST(NativeMetadataLookups, FailForAmbiguousNamesAndAliasCycles)
{
    auto const metadata = metadata_of("A (id 1) = B\nB = A\nb (id 3) (Enum 0..1 in 1 bit)\n- values: X 0");
    EXPECT_EQ(error_text(metadata.resolve_alias(1)), "native protocol error: native metadata contains an alias cycle");
    // Both B and b match, and an ambiguous name is an error rather than a pick of the first.
    EXPECT_EQ(metadata.type_id_named("B").error().detail(), "expected one native type named \"B\", found 2");
    EXPECT_EQ(metadata.type_id_named("C").error().detail(), "expected one native type named \"C\", found 0");
    // Type 3 is an enum with a value X, but enum values don't count as struct fields.
    EXPECT_EQ(metadata.struct_field_named(3, "X").error().detail(), "BSN struct 3 has no field named X");
}

// These numbers are fixed on the wire, so a change to the built-in schema that shifts ids fails
// here. Id 7 stands for a gap: an id without a type must give an error.
TEST(NativeMetadataLookups, BuiltInSchemaUsesTheServersTypeIds)
{
    auto const metadata = metadata_of(builtin_schema_text());
    EXPECT_EQ(must(metadata.resolve_alias(0)), must(metadata.type_id_named("battlenet::u32")));
    EXPECT_EQ(must(metadata.array_element_type(2228)), 2229u);
    EXPECT_TRUE(must(metadata.choice_variant_named(1182, "Party")).tag == 1);
    EXPECT_EQ(error_text(metadata.type_by_id(7)),
              "metadata error: BSN type id 7 is not part of the generated protocol schema");
}

TEST(FourccText, OmitsZeroBytesAndReadsLatin1)
{
    // The highest byte comes first: 65 6E 55 53 are e, n, U, S.
    EXPECT_EQ(fourcc_text(0x656E'5553), "enUS");
    // Of the bytes 00 31 00 E9 the zeros vanish, wherever they stand, and E9 is read as the code
    // point U+00E9.
    EXPECT_EQ(fourcc_text(0x0031'00E9), "1é");
}

} // namespace
} // namespace sc2
