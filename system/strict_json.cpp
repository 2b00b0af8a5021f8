#include "system/strict_json.h"

#include "system/json_depth.h"
#include "system/overloaded.h"
#include "system/strings.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <limits>

namespace strict_json {
namespace {

/// Characters with a one-letter escape, and their letters in the same order. The slash may be escaped but needn't be.
constexpr std::string_view escaped_characters = "\"\\\b\t\n\f\r/";
constexpr std::string_view escape_letters = "\"\\btnfr/";

bool is_digit(char c)
{
    return c >= '0' && c <= '9';
}

bool is_surrogate(char32_t character)
{
    return character >= 0xD800 && character <= 0xDFFF;
}

void append_utf8(std::string& text, char32_t character)
{
    constexpr unsigned leads[] = {0x00, 0xC0, 0xE0, 0xF0};
    int tails = (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
    text += static_cast<char>(leads[tails] | character >> 6 * tails);
    while (tails-- > 0)
        text += static_cast<char>(0x80 | (character >> 6 * tails & 0x3F));
}

/// The length in bytes of the non-ASCII character at the start of `text`; 0 if it is invalid UTF-8.
std::size_t sequence_length(std::string_view text)
{
    constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    auto const lead = static_cast<unsigned char>(text[0]);
    auto const length = static_cast<std::size_t>(std::countl_one(lead));
    if (length < 2 || length > 4 || length > text.size())
        return 0;
    char32_t character = lead & 0x7Fu >> length;
    for (unsigned char const tail : text.substr(1, length - 1)) {
        if (tail >> 6 != 2)
            return 0;
        character = character << 6 | (tail & 0x3Fu);
    }
    return character < smallest[length] || character > 0x10FFFF || is_surrogate(character) ? 0 : length;
}

class Reader {
public:
    explicit Reader(std::string_view document) : document_(document) {}

    Result<> whole(Record const& shape)
    {
        TRY(record(shape));
        skip_white_space();
        if (!rest().empty())
            return refuse_next("trailing characters");
        return {};
    }

private:
    std::string_view rest() const { return document_.substr(at_); }

    /// Returns an error that names the position of the last byte read.
    tl::unexpected<Error> refuse(std::string_view reason) const
    {
        auto const before = document_.substr(0, at_);
        auto const line_start = before.rfind('\n') + 1;
        return fail(
            fmt::format("{} at line {} column {}", reason, std::ranges::count(before, '\n') + 1, at_ - line_start));
    }

    tl::unexpected<Error> refuse_next(std::string_view reason)
    {
        if (rest().empty())
            return refuse("unexpected end of the text");
        ++at_;
        return refuse(reason);
    }

    void skip_white_space() { at_ = std::min(document_.find_first_not_of(" \t\r\n", at_), document_.size()); }

    char peek()
    {
        skip_white_space();
        return rest().empty() ? '\0' : rest().front();
    }

    bool take_directly(std::string_view word)
    {
        bool const there = rest().starts_with(word);
        at_ += there ? word.size() : 0;
        return there;
    }

    bool take(std::string_view word)
    {
        skip_white_space();
        return take_directly(word);
    }

    /// Calls `item` for each item of the object or array that begins here.
    template <class ReadItem>
    Result<> items(std::string_view close, ReadItem item)
    {
        ++at_;
        if (++level_ > most_json_levels)
            return refuse("too deeply nested");
        for (bool first = true; !take(close); first = false) {
            if (!first && !take(","))
                return refuse_next(fmt::format("expected `,` or `{}`", close));
            if (peek() == close.front())
                return refuse_next("trailing comma");
            TRY(item());
        }
        --level_;
        return {};
    }

    Result<> digits()
    {
        auto const count = std::ranges::find_if_not(rest(), is_digit) - rest().begin();
        if (count == 0)
            return refuse_next("invalid number");
        at_ += static_cast<std::size_t>(count);
        return {};
    }

    Result<std::string_view> numeral()
    {
        auto const start = at_;
        take_directly("-");
        if (!take_directly("0"))
            TRY(digits());
        if (take_directly("."))
            TRY(digits());
        if (take_directly("e") || take_directly("E")) {
            if (!take_directly("+"))
                take_directly("-");
            TRY(digits());
        }
        return document_.substr(start, at_ - start);
    }

    Result<char32_t> code_unit()
    {
        auto const unit = rest().size() < 4 ? std::nullopt : strings::parse_integer<unsigned>(rest().substr(0, 4), 16);
        if (!unit)
            return refuse_next("invalid escape");
        at_ += 4;
        return *unit;
    }

    /// Reads the rest of an escape, after its backslash.
    Result<char32_t> escape()
    {
        if (!take_directly("u")) {
            auto const index = escape_letters.find_first_of(rest().substr(0, 1));
            if (index == std::string_view::npos)
                return refuse_next("invalid escape");
            ++at_;
            return static_cast<char32_t>(escaped_characters[index]);
        }
        auto const first = TRY(code_unit());
        if (!is_surrogate(first))
            return first;
        auto const second = first < 0xDC00 && take_directly("\\u") ? TRY(code_unit()) : U'\0';
        if (second < 0xDC00 || !is_surrogate(second))
            return refuse("lone surrogate in an escape");
        return 0x10000 + ((first - 0xD800) << 10 | (second - 0xDC00));
    }

    /// Reads the string that begins here, and appends it to `into` unless that is null.
    Result<> string(std::string* into)
    {
        ++at_;
        while (!take_directly("\"")) {
            if (take_directly("\\")) {
                auto const character = TRY(escape());
                if (into)
                    append_utf8(*into, character);
                continue;
            }
            auto const lead = static_cast<unsigned char>(rest().empty() ? '\0' : rest().front());
            auto const length = lead < 0x80 ? 1 : sequence_length(rest());
            if (lead < 0x20 || length == 0)
                return refuse_next(lead < 0x20 ? "control character in a string" : "invalid UTF-8 in a string");
            if (into)
                into->append(rest().substr(0, length));
            at_ += length;
        }
        return {};
    }

    Result<> key(std::string* into)
    {
        if (peek() != '"')
            return refuse_next("key must be a string");
        return string(into);
    }

    Result<> colon()
    {
        if (!take(":"))
            return refuse_next("expected `:`");
        return {};
    }

    /// Skips a value of any type, and returns its description for errors.
    Result<std::string> skip()
    {
        auto const first = peek();
        if (first == '"')
            return string(nullptr).map([] { return std::string("string"); });
        if (first == '[')
            return items("]", [&] { return skip(); }).map([] { return std::string("sequence"); });
        if (first == '{')
            return items("}", [&] { return skip_member(); }).map([] { return std::string("map"); });
        if (first == '-' || is_digit(first)) {
            auto const number = TRY(numeral());
            return fmt::format("{} `{}`", is_whole(number) ? "integer" : "floating point", number);
        }
        if (take("true") || take("false"))
            return "boolean";
        if (take("null"))
            return "null";
        return refuse_next("expected value");
    }

    Result<std::string> skip_member()
    {
        TRY(key(nullptr));
        TRY(colon());
        return skip();
    }

    static bool is_whole(std::string_view numeral) { return numeral.find_first_of(".eE") == std::string_view::npos; }

    Result<> wrong_type(std::string_view expectation)
    {
        auto const found = TRY(skip());
        return refuse(fmt::format("invalid type: {}, expected {}", found, expectation));
    }

    Result<> text(std::string& into, std::string_view expectation)
    {
        if (peek() != '"')
            return wrong_type(expectation);
        // Measure the string first: reallocation would leave copies of a secret in freed memory.
        auto const start = at_;
        TRY(string(nullptr));
        into.clear();
        into.reserve(at_ - start);
        at_ = start;
        return string(&into);
    }

    template <std::unsigned_integral Number>
    Result<> number(Number& into)
    {
        auto const expectation = fmt::format("u{}", std::numeric_limits<Number>::digits);
        if (peek() != '-' && !is_digit(peek()))
            return wrong_type(expectation);
        auto const written = TRY(numeral());
        if (!is_whole(written))
            return refuse(fmt::format("invalid type: floating point `{}`, expected {}", written, expectation));
        auto const parsed = strings::parse_integer<Number>(written);
        if (!parsed)
            return refuse(fmt::format("invalid value: integer `{}`, expected {}", written, expectation));
        into = *parsed;
        return {};
    }

    Result<> value(Member const& member)
    {
        return std::visit(Overloaded{
                              [&](std::string* into) { return text(*into, member.text_expectation); },
                              [&](std::optional<std::string>* into) {
                                  into->reset();
                                  return take("null") ? Result<>{} : text(into->emplace(), member.text_expectation);
                              },
                              [&](std::unsigned_integral auto* into) { return number(*into); },
                              [&](Record const& shape) { return record(shape); },
                          },
                          member.into);
    }

    Result<> record(Record const& shape)
    {
        if (peek() == '{')
            return object_of(shape);
        if (peek() == '[' && shape.form == Record::Form::ObjectOrArray)
            return array_of(shape);
        return wrong_type(fmt::format("struct {}", shape.name));
    }

    Result<> object_of(Record const& shape)
    {
        std::vector<Member const*> seen;
        TRY(items("}", [&] { return member_of(shape, seen); }));
        for (auto const& member : shape.members)
            if (!std::ranges::count(seen, &member) && !std::holds_alternative<std::optional<std::string>*>(member.into))
                return refuse(fmt::format("missing field `{}`", member.name));
        return {};
    }

    Result<> member_of(Record const& shape, std::vector<Member const*>& seen)
    {
        std::string name;
        TRY(key(&name));
        auto const member = std::ranges::find(shape.members, name, &Member::name);
        if (member == shape.members.end())
            return colon().and_then([&] { return skip(); }).map([](auto const&) {});
        if (std::ranges::count(seen, &*member))
            return refuse(fmt::format("duplicate field `{}`", name));
        seen.push_back(&*member);
        TRY(colon());
        return value(*member);
    }

    Result<> array_of(Record const& shape)
    {
        std::size_t count = 0;
        TRY(items("]", [&] {
            auto const index = count++;
            return index < shape.members.size() ? value(shape.members[index]) : skip().map([](auto const&) {});
        }));
        if (count != shape.members.size())
            return refuse(fmt::format("invalid length {}, expected struct {} with {} elements", count, shape.name,
                                      shape.members.size()));
        return {};
    }

    std::string_view document_;
    std::size_t at_ = 0;
    int level_ = 0;
};

} // namespace

Result<> read(std::string_view document, Record const& shape)
{
    return Reader(document).whole(shape);
}

void append_text(std::string& json, std::string_view text)
{
    json += '"';
    for (char const c : text) {
        if (static_cast<unsigned char>(c) >= 0x20 && c != '"' && c != '\\')
            json += c;
        else if (auto const index = escaped_characters.find(c); index != std::string_view::npos)
            json += {'\\', escape_letters[index]};
        else
            json += fmt::format("\\u{:04x}", static_cast<int>(c));
    }
    json += '"';
}

} // namespace strict_json
