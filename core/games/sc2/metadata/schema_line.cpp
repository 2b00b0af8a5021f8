/*
 * Parses one line of schema text by cutting recognised pieces off the front of rest_. All methods
 * share that view, so calls must follow the order of the text, and a piece once taken is gone.
 * Optional words go through take(), required ones through expect(), and the first failure is
 * passed straight up, leaving the line partly consumed. read_kind() starts after the opening
 * parenthesis and read_wire_order() after "wire:"; both build on the number and range readers.
 */
#include "core/games/sc2/metadata/schema_line.h"

#include "system/strings.h"

#include <algorithm>
#include <array>

namespace sc2 {
namespace {

using namespace std::string_view_literals;
using Kind = NativeTypeKind;

/// The first match counts, so "captured reflection" must come before "captured".
constexpr std::array wire_kinds{
    std::pair{"verified reflection"sv, WireOrder::Kind::VerifiedReflection},
    std::pair{"captured reflection"sv, WireOrder::Kind::CapturedReflection},
    std::pair{"generated"sv, WireOrder::Kind::Generated},
    std::pair{"captured"sv, WireOrder::Kind::Captured},
    std::pair{"identity"sv, WireOrder::Kind::Identity},
    std::pair{"empty"sv, WireOrder::Kind::Empty},
    std::pair{"custom"sv, WireOrder::Kind::Custom},
};

bool is_digit(char c)
{
    return c >= '0' && c <= '9';
}

bool is_name_letter(char c)
{
    return is_digit(c) || c == '_' || (strings::ascii_lower(c) >= 'a' && strings::ascii_lower(c) <= 'z');
}

} // namespace

void SchemaLine::skip_blanks()
{
    while (!rest_.empty() && (rest_.front() == ' ' || rest_.front() == '`' || rest_.front() == '\r'))
        rest_.remove_prefix(1);
}

bool SchemaLine::is_at_end()
{
    skip_blanks();
    return rest_.empty() || rest_.front() == '#';
}

// Compares a prefix, not a whole word, so "bit" also matches the start of "bits". Blanks are
// skipped even when the text doesn't match, and only in front of it: blanks inside the text must
// match exactly.
bool SchemaLine::take(std::string_view text)
{
    skip_blanks();
    if (!rest_.starts_with(text))
        return false;
    rest_.remove_prefix(text.size());
    return true;
}

CoreResult<> SchemaLine::expect(std::string_view text)
{
    if (!take(text))
        return fail_expecting(strings::quoted(text));
    return {};
}

// Quotes whatever is left of the line, so callers must fail before they consume the offending
// text.
tl::unexpected<CoreError> SchemaLine::fail_expecting(std::string_view what) const
{
    return fail(CoreError::Metadata, "expected {}, found {}", what, strings::quoted(rest_));
}

// A single colon ends the name but a double one belongs to it: "a::b: c" yields "a::b" and leaves
// ": c".
std::string_view SchemaLine::take_name()
{
    skip_blanks();
    std::size_t length = 0;
    while (length < rest_.size()) {
        if (is_name_letter(rest_[length]))
            length += 1;
        else if (rest_.substr(length).starts_with("::"))
            length += 2;
        else
            break;
    }
    auto const name = rest_.substr(0, length);
    rest_.remove_prefix(length);
    return name;
}

CoreResult<Int128> SchemaLine::read_number()
{
    bool const is_negative = take("-");
    // The failed or successful take("-") has already skipped leading blanks, so the digits must
    // start right here.
    auto const digits = rest_.substr(0, std::ranges::find_if_not(rest_, is_digit) - rest_.begin());
    auto const magnitude = strings::parse_integer<std::uint64_t>(digits);
    if (!magnitude)
        return fail_expecting("a number");
    // The digits are removed only after they have parsed, so that the error above can still quote
    // them.
    rest_.remove_prefix(digits.size());
    // Widened before the negation, because a negated 64-bit magnitude may not fit a signed 64-bit
    // integer.
    return is_negative ? -Int128{*magnitude} : Int128{*magnitude};
}

/// "fixed 40", "0..6 in 3 bits", "tags 0..1 in 1 bit", "3..320 bytes in 9 bits" or "2..25 characters (5 bits)".
CoreResult<BsnRange> SchemaLine::read_range()
{
    // The comma and the words "count" or "tags" are optional and don't affect the result.
    take(",");
    if (!take("count"))
        take("tags");
    if (take("fixed")) {
        auto const value = TRY(read_number());
        // A fixed value needs no bits on the wire, hence the width of 0 and equal bounds.
        return BsnRange{BsnRange::Encoding::Fixed, 0, value, value};
    }

    auto const minimum = TRY(read_number());
    TRY(expect(".."));
    auto const maximum = TRY(read_number());
    take("bytes");
    bool const counts_characters = take("characters");
    TRY(expect(counts_characters ? "(" : "in"));
    auto const width = TRY(read_number());
    TRY(expect("bit"));
    take("s");
    if (counts_characters)
        TRY(expect(")"));

    // The width must hold the distance from the minimum, not the maximum itself. -8..7 spans 15,
    // and 15 >> 4 is 0, so 4 bits suffice; 0..8 spans 8, and 8 >> 3 is 1, so 3 bits are refused.
    // The width is checked first because it is the shift count.
    if (width < 0 || width > bsn::widest_integer_bits || maximum < minimum || (maximum - minimum) >> width != 0)
        return fail(CoreError::Metadata, "{}..{} doesn't fit {} bits", minimum, maximum, width);
    return BsnRange{BsnRange::Encoding::BitWidth, static_cast<std::uint64_t>(width), minimum, maximum};
}

CoreResult<NativeTypeDescription> SchemaLine::read_kind()
{
    auto const word = take_name();
    auto const kind = kind_named(word);
    // An alias is written with its target instead of a kind in parentheses, so the word "Alias" is
    // refused here.
    if (!kind || kind == Kind::Alias)
        return fail(CoreError::Metadata, "{} is no kind of type", strings::quoted(word));

    NativeTypeDescription type{.kind = *kind};
    if (has_declared_range(*kind))
        type.range = TRY(read_range());
    type.obfuscated = kind == Kind::Struct && take(", Obfuscated");
    TRY(expect(")"));
    // Either note is consumed, but only "members unknown" sets the mark. Without the first take(),
    // ": no members" would be left over as unread text.
    type.members_unknown = kind == Kind::Struct && !take(": no members") && take(": members unknown");
    return type;
}

CoreResult<LayoutField> SchemaLine::read_layout_field()
{
    auto const position = TRY(read_number());
    TRY(expect(","));
    auto const filler = TRY(read_number());
    TRY(expect(")"));
    // Negative numbers must be refused before the casts below, which would turn them into huge
    // unsigned ones.
    if (position < 0 || filler < 0 || filler > bsn::widest_integer_bits)
        return fail(CoreError::Metadata, "({}, {}) is no position with its filler bits", position, filler);
    return LayoutField{static_cast<std::uint64_t>(position), static_cast<std::uint64_t>(filler)};
}

CoreResult<WireOrder> SchemaLine::read_wire_order()
{
    // The search has a side effect: take() removes the words of the matching row, so the line
    // continues behind them.
    auto const kind = std::ranges::find_if(wire_kinds, [&](auto const& row) { return take(row.first); });
    if (kind == wire_kinds.end())
        return fail_expecting("a kind of wire order");

    WireOrder order{.kind = kind->second};
    if (take("\"")) {
        order.short_name = take_name();
        TRY(expect("\""));
    }
    // Reads pairs such as "(1, 0), (0, 5)" until no parenthesis follows; the list may be empty and
    // the commas between pairs may be missing.
    while (take("(")) {
        order.fields.push_back(TRY(read_layout_field()));
        take(",");
    }
    return order;
}

} // namespace sc2
