/*
 * Checks the strict JSON reader by way of one sample record that nests a second record, holds an
 * optional and may also be written as an array. A helper binds the record's fields to a local
 * value and another turns the outcome into text, so the tests can hold plain tables of documents
 * beside the expected value or the exact message. Further tests cut a document at each length,
 * probe the nesting limit and check how strings are escaped for output.
 */
#include "system/strict_json.h"

#include <gtest/gtest.h>

namespace {

using Form = strict_json::Record::Form;

struct Parcel {
    std::uint32_t weight = 0;
    std::string street;
    std::optional<std::string> note;

    bool operator==(Parcel const&) const = default;
};

// The record handed to the reader holds pointers into the local `parcel`. `TRY` returns early on
// an error, so a half-filled parcel never reaches the caller.
Result<Parcel> read_parcel(std::string_view document)
{
    Parcel parcel;
    TRY(strict_json::read(document, {"Parcel",
                                     {{"weight", &parcel.weight},
                                      {"to", strict_json::Record{"Address", {{"street", &parcel.street, "a street"}}}},
                                      {"note", &parcel.note}},
                                     Form::ObjectOrArray}));
    return parcel;
}

// Success becomes the word "accepted", so one string comparison covers both outcomes, and a
// document that is accepted by mistake shows up as a readable mismatch.
std::string error_of(std::string_view document)
{
    auto const parcel = read_parcel(document);
    return parcel ? "accepted" : parcel.error().text;
}

TEST(StrictJson, ReadsAllValidFormsOfARecord)
{
    // The third document repeats the unknown `x`, which is no duplicate error, and spells `weight`
    // with an escape, so names must be decoded before they are matched.
    std::pair<std::string_view, Parcel> const cases[] = {
        {R"({"weight":4294967295,"to":{"street":"a"}})", {4294967295, "a", {}}},
        {" {\"note\" : null,\r\n\t\"to\":{\"street\":\"\"}, \"weight\":0 }\n", {0, "", {}}},
        {R"({"x":[1,-0.5e+3,{"weight":true},[],"\""],"x":{},"w\u0065ight":1,"to":{"street":"a"},"note":"b"})",
         {1, "a", "b"}},
        {R"([2,{"street":"\"\\\/\b\f\n\r\t\u0041\u00e9\u20AC\ud83d\ude00é€😀"},null])",
         {2, "\"\\/\b\f\n\r\tAé€😀é€😀", {}}},
    };
    for (auto const& [document, parcel] : cases)
        EXPECT_EQ(read_parcel(document), parcel) << document;
}

TEST(StrictJson, ErrorsNameTheProblemAndItsPosition)
{
    // Columns count from 1 and point at the last byte that the reader needed to see the problem.
    // In `{"weight":-1}` that is the digit in column 12, and a missing field is noticed at the
    // closing brace. Column 0 means that nothing was read.
    std::pair<std::string_view, std::string_view> const cases[] = {
        {"", "unexpected end of the text at line 1 column 0"},
        {"{}", "missing field `weight` at line 1 column 2"},
        {"{\"weight\":1,\n\"to\":{}}", "missing field `street` at line 2 column 7"},
        {R"({"note":null,"note":null})", "duplicate field `note` at line 1 column 19"},
        {R"({"weight":-1})", "invalid value: integer `-1`, expected u32 at line 1 column 12"},
        {R"({"weight":4294967296})", "invalid value: integer `4294967296`, expected u32 at line 1 column 20"},
        {R"({"weight":1.0})", "invalid type: floating point `1.0`, expected u32 at line 1 column 13"},
        {R"({"weight":01})", "expected `,` or `}` at line 1 column 12"},
        {R"({"x":1.e3})", "invalid number at line 1 column 8"},
        {R"({"to":"secret"})", "invalid type: string, expected struct Address at line 1 column 14"},
        {R"({"to":["a"]})", "invalid type: sequence, expected struct Address at line 1 column 11"},
        {R"({"to":{"street":null}})", "invalid type: null, expected a street at line 1 column 20"},
        {R"([1,{"street":""}])", "invalid length 2, expected struct Parcel with 3 elements at line 1 column 17"},
        {R"([1,{"street":""},null,4])", "invalid length 4, expected struct Parcel with 3 elements at line 1 column 24"},
        {R"([1,{"street":""},null] x)", "trailing characters at line 1 column 24"},
        {R"({"x":1,})", "trailing comma at line 1 column 8"},
        {R"({x:1})", "key must be a string at line 1 column 2"},
        {R"({"x" 1})", "expected `:` at line 1 column 6"},
        {"\xEF\xBB\xBF{}", "expected value at line 1 column 1"},
        {"{\"x\":\"\t\"}", "control character in a string at line 1 column 7"},
        {"{\"x\":\"\xC0\xAF\"}", "invalid UTF-8 in a string at line 1 column 7"},
        {R"({"x":"\u12g4"})", "invalid escape at line 1 column 9"},
        {R"({"x":"\ud83d\u0041"})", "lone surrogate in an escape at line 1 column 18"},
    };
    for (auto const& [document, error] : cases)
        EXPECT_EQ(error_of(document), error) << document;
}

TEST(StrictJson, RefusesTruncatedDocuments)
{
    std::string_view const whole = R"({"x":[true,-1.5e3],"weight":12,"to":{"street":"é\ud83d\ude00\n"},"note":null})";
    ASSERT_EQ(error_of(whole), "accepted");
    // Each proper prefix lacks at least the final brace. The cuts also fall inside a literal, a
    // number, a two-byte character and a surrogate pair.
    for (std::size_t size = 0; size < whole.size(); ++size)
        EXPECT_FALSE(read_parcel(std::string(whole.substr(0, size)))) << size;
}

TEST(StrictJson, RefusesMoreThan128Levels)
{
    // The outer object is a level too, so 127 arrays reach exactly 128. The text before the arrays
    // has 35 bytes, which puts the 128th bracket, the first one too many, in column 35 + 128 =
    // 163.
    auto const nested = [](std::size_t arrays) {
        return R"({"weight":1,"to":{"street":""},"x":)" + std::string(arrays, '[') + std::string(arrays, ']') + "}";
    };
    EXPECT_EQ(error_of(nested(127)), "accepted");
    EXPECT_EQ(error_of(nested(128)), "too deeply nested at line 1 column 163");
}

TEST(StrictJson, EscapesOnlyWhatJsonRequires)
{
    std::string json;
    strict_json::append_text(json, "\"\\/\b\t\n\f\r\x01\x1F\x7Fé");
    // The expected text is two literals because a raw one can't spell the byte 7F. That byte and
    // `é` pass through unescaped.
    EXPECT_EQ(json, R"("\"\\/\b\t\n\f\r\u0001\u001f)"
                    "\x7Fé\"");
}

} // namespace
