/*
 * Orders version texts and extracts the number that identifies a build. The comparison takes one
 * run of digits or letters at a time off the front of both texts and stops at the first
 * difference, so it accepts any text. The build number is taken only from a strictly formed
 * semantic version, after its suffixes have been cut off and checked.
 */
#include "updater/appcast/versions.h"

#include "system/strings.h"

#include <algorithm>
#include <cstdint>
#include <tuple>

namespace updater {
namespace {

bool is_digit(char c)
{
    return c >= '0' && c <= '9';
}

bool is_letter(char c)
{
    return strings::ascii_lower(c) >= 'a' && strings::ascii_lower(c) <= 'z';
}

struct Run {
    enum class Kind { End, Word, Number }; ///< In ascending order.

    Kind kind = Kind::End;
    std::string text; ///< A word in lower case, or a number without leading zeros.

    bool is_zero_or_end() const { return text.empty(); }
    // Kinds are compared first, so "1.0beta" is less than "1.0.1". Numbers without leading zeros
    // compare by length and then by text, so "9" is less than "10" and nothing can overflow. The
    // tuple refers to the text of this run, which must outlive it.
    auto rank() const { return std::tuple(kind, kind == Kind::Number ? text.size() : 0, std::string_view(text)); }
};

Run take_run(std::string_view& rest)
{
    auto const begin = std::ranges::find_if(rest, [](char c) { return is_digit(c) || is_letter(c); });
    // An exhausted text yields End on each further call, so the longer text can be read to its
    // end.
    if (begin == rest.end()) {
        rest = {};
        return {};
    }
    bool const is_number = is_digit(*begin);
    auto const end = std::find_if_not(begin, rest.end(), is_number ? is_digit : is_letter);
    rest = {end, rest.end()};
    // "007" becomes "7", and "000" becomes an empty text, which is_zero_or_end() relies on.
    if (is_number)
        return {Run::Kind::Number, {std::find_if(begin, end, [](char c) { return c != '0'; }), end}};
    return {Run::Kind::Word, strings::ascii_lower({begin, end})};
}

bool has_leading_zero(std::string_view part)
{
    // A single "0" is fine, and so is "0a", which isn't a number.
    return part.size() > 1 && part.front() == '0' && std::ranges::all_of(part, is_digit);
}

bool is_version_number(std::string_view part)
{
    return strings::parse_integer<std::uint64_t>(part) && !has_leading_zero(part);
}

bool is_identifier(std::string_view part)
{
    return !part.empty() && std::ranges::all_of(part, [](char c) { return is_digit(c) || is_letter(c) || c == '-'; });
}

bool is_pre_release_identifier(std::string_view part)
{
    return is_identifier(part) && !has_leading_zero(part);
}

/// Removes the suffix that starts with `mark`. Returns whether all parts of the suffix are valid, or true if there is
/// none.
bool cut_suffix(std::string_view& version, char mark, bool (*is_fit)(std::string_view))
{
    auto const at = version.find(mark);
    if (at == version.npos)
        return true;
    auto const parts = strings::split(version.substr(at + 1), '.');
    version = version.substr(0, at);
    return std::ranges::all_of(parts, is_fit);
}

} // namespace

int compare_versions(std::string_view a, std::string_view b)
{
    for (;;) {
        auto const left = take_run(a);
        auto const right = take_run(b);
        if (left.kind == Run::Kind::End && right.kind == Run::Kind::End)
            return 0;
        // A zero equals a missing run, but the loop goes on: "1" and "1.0.1" differ only at the
        // third run. A zero against a word is still decided by kind.
        bool const both_are_zero_or_end = left.is_zero_or_end() && right.is_zero_or_end();
        if (!both_are_zero_or_end && left.rank() != right.rank())
            return left.rank() < right.rank() ? -1 : 1;
    }
}

std::string build_of(std::string_view version)
{
    auto core = version;
    // The part after '+' may contain '-', so it must be cut first. In "1.2.37+a-b", cutting at '-'
    // first would leave "1.2.37+a".
    bool const suffixes_fit = cut_suffix(core, '+', is_identifier) && cut_suffix(core, '-', is_pre_release_identifier);
    auto const numbers = strings::split(core, '.');
    bool const is_semantic = suffixes_fit && numbers.size() == 3 && std::ranges::all_of(numbers, is_version_number);
    return std::string(is_semantic ? numbers.back() : version);
}

} // namespace updater
