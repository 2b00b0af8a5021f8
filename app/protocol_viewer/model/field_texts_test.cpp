/*
 * Pins labels, descriptions and explanations by example. The description cases mostly guard the
 * order of the table's rows, and each compares just the start of a text, enough to tell which row
 * applied.
 */
#include "app/protocol_viewer/model/field_texts.h"

#include <gmock/gmock.h>

namespace app::protocol_viewer {
namespace {

TEST(FieldTexts, ALabelIsThePathsLastStep)
{
    // A path that ends in a dot has an empty last step and so an empty label, while "odd]" has no
    // opening bracket and stays whole.
    constexpr std::pair<char const*, char const*> cases[] = {
        {"payload.m_body", "m_body"}, {"route", "route"}, {"a.members[3]", "[3]"}, {"a[1][2]", "[1][2]"},
        {"x]y[1]", "x]y[1]"},         {"odd]", "odd]"},   {"json.", ""},
    };
    for (auto const& [path, label] : cases)
        EXPECT_EQ(field_display_label(path), label);
}

TEST(FieldTexts, DescriptionsPreferSpecialTypesThenPathThenName)
{
    struct Case {
        char const *path, *type, *begins;
        bool has_children = false;
    };
    // Several cases fit more than one row. A "payload" of type "JSON body" fits a type row and a
    // path row, and the type row wins because it stands first. "payload.index" misses the row for
    // "index", since its path lacks "channel_name", and falls through to the one for "uint".
    constexpr Case cases[] = {
        {"route", "http REQUEST", "HTTP message"},
        {"payload", "JSON body", "HTTP entity"},
        {"payload", "outgoing payload", "Command payload"},
        {"body.field_1", "protobuf varint", "Protobuf wire"},
        {"a.m_channelName", "struct", "Structured identity", true},
        {"a.Toon_Name", "struct", "Structured StarCraft"},
        {"members[12]", "struct", "One element"},
        {"members[]", "struct", "One element"},
        {"x[a]", "blob", "Opaque byte"},
        {"channel_name.kind", "uint2", "Choice selector"},
        {"toon.kind", "uint2", "Schema discriminator"},
        {"club.members[0].name", "string", "User-facing name of this clan"},
        {"club.toon.name", "string", "StarCraft II character"},
        {"payload.index", "uint8", "Unsigned numeric"},
        {"payload.x", "uint32", "Structured schema", true},
        {"payload.x", "Object", "Structured schema"},
        {"payload.m_", "int32", "Decoded value"},
    };
    for (auto const& [path, type, begins, has_children] : cases)
        EXPECT_THAT(field_description({.path = path, .type_label = type}, has_children), testing::StartsWith(begins))
            << path;
}

TEST(FieldTexts, AnExplanationSaysWhetherTheRangeIsExact)
{
    // Both explanations are made from this one field, and only `exact_range` changes between them.
    inspect::InspectedField field{"route.command_id", "27", "uint6", 3, 11};
    EXPECT_EQ(field_explanation(field, false),
              "Command number within the routed service. Encoded as uint6 in bits [3, 11).");
    field.exact_range = false;
    EXPECT_THAT(field_explanation(field, false), testing::HasSubstr("contained within bits [3, 11), but"));
    EXPECT_EQ(range_text(field), "within [3, 11)");
}

} // namespace
} // namespace app::protocol_viewer
