/*
 * Finds two kinds of links in chat text, with all positions counted in bytes. `lobby_links`
 * rewrites the message: it consumes it from the front and records where each label lands in the
 * new text. `web_links` leaves the text alone: at each possible opening it takes the word up to a
 * stopper, trims the punctuation of the sentence and keeps the rest if it parses as a web address
 * with a visible host.
 */
#include "ui/products/chat_links.h"

#include "system/decimal.h"
#include "system/strings.h"
#include "system/unicode.h"
#include "system/url.h"

#include <algorithm>

namespace ui {
namespace {

constexpr auto npos = std::string_view::npos;

constexpr std::string_view lobby_marker = "lobbyLink(";

struct LinkOpening {
    std::string_view written;
    // Put before the written text to form the address; empty where the text already has a scheme.
    std::string_view implied_scheme;
};

constexpr LinkOpening link_openings[] = {{"https://"}, {"http://"}, {"www.", "https://"}};
constexpr std::u32string_view link_stoppers = U"\"'<>";
constexpr std::string_view sentence_marks = "!,.:;?";
// A bracket and its partner have the same index in both strings.
constexpr std::string_view opening_brackets = "([{", closing_brackets = ")]}";

LinkOpening const* opening_at(std::string_view lowered, size_t offset)
{
    for (auto const& opening : link_openings)
        if (lowered.substr(offset).starts_with(opening.written))
            return &opening;
    return nullptr;
}

bool follows_word(std::string_view lowered, size_t offset)
{
    // The start of the text counts as a space. Capitals need no test because the text is lowered,
    // and bytes of non-ASCII letters do not count as part of a word.
    char const before = offset > 0 ? lowered[offset - 1] : ' ';
    return (before >= 'a' && before <= 'z') || (before >= '0' && before <= '9') || before == '_';
}

std::string_view up_to_stopper(std::string_view text)
{
    for (size_t offset = 0; offset < text.size();) {
        size_t const start = offset;
        // Moves `offset` past the character, hence the copy in `start`, where the text is cut.
        char32_t const character = unicode::next_character(text, offset);
        if (unicode::is_white_space(character) || link_stoppers.find(character) != npos)
            return text.substr(0, start);
    }
    return text;
}

/// Whether the last character belongs to the sentence around the link: a punctuation mark, or a closing bracket that
/// the link does not open.
bool ends_in_punctuation(std::string_view link)
{
    if (sentence_marks.find(link.back()) != npos)
        return true;
    // In "a_(b))" there are two closing brackets to one opening, so the last one goes; "a_(b)"
    // then has one of each and stays whole.
    size_t const bracket = closing_brackets.find(link.back());
    return bracket != npos &&
           std::ranges::count(link, link.back()) > std::ranges::count(link, opening_brackets[bracket]);
}

std::string_view without_punctuation(std::string_view link)
{
    // Repeats because marks pile up: "x)." loses the full stop first and then the bracket. The
    // check for empty must come first, as `back` needs a character.
    while (!link.empty() && ends_in_punctuation(link))
        link.remove_suffix(1);
    return link;
}

/// Whether a reader can see which host the link opens. User info before the host may look like another host, as in
/// "https://bank.example@evil.example/", and Braille blanks may push the end of the host out of sight.
bool shows_its_host(Url const& url, std::string_view written)
{
    constexpr std::string_view braille_blank = "\u2800";
    return url.user_info.empty() && written.find(braille_blank) == npos;
}

} // namespace

LobbyText lobby_links(std::string_view message)
{
    LobbyText result;
    while (true) {
        // A search that starts at `npos` finds nothing, so a missing marker or comma carries
        // through to `close` and one test covers all three.
        size_t const marker = message.find(lobby_marker);
        size_t const comma = message.find(',', marker);
        size_t const close = message.find(')', comma);
        if (close == npos)
            break;

        size_t const id_start = marker + lobby_marker.size();
        auto const id = strings::parse_decimal<uint32_t>(message.substr(id_start, comma - id_start));
        auto const label = message.substr(comma + 1, close - comma - 1);
        // Moves past the opening bracket alone, so a good link further on is still found:
        // "lobbyLink(x,lobbyLink(42,Map))" becomes "lobbyLink(x,Map)" with a link on "Map".
        if (!id || label.empty()) {
            result.text += message.substr(0, id_start);
            message.remove_prefix(id_start);
            continue;
        }

        result.text += message.substr(0, marker);
        // Must come before the label is appended, while the size of the text is still the label's
        // start. For "Join lobbyLink(42,Map);" the range is 5 to 8, and the semicolon is dropped
        // below.
        result.links.push_back({{result.text.size(), result.text.size() + label.size()}, *id});
        result.text += label;
        message.remove_prefix(close + 1);
        if (message.starts_with(';'))
            message.remove_prefix(1);
    }
    result.text += message;
    return result;
}

std::vector<TextLink> web_links(std::string_view text)
{
    // A quick way out: most lines have no link, and each visible line is searched again for every frame.
    if (text.find("//") == npos && text.find("w.") == npos && text.find("W.") == npos)
        return {};
    // Lowering ASCII letters keeps every byte in place, so offsets found here also hold in `text`.
    auto const lowered = strings::ascii_lower(text);
    auto const next_candidate = [&](size_t from) { return lowered.find_first_of("hw", from); };

    std::vector<TextLink> links;
    for (size_t offset = next_candidate(0); offset != npos; offset = next_candidate(offset)) {
        auto const* opening = opening_at(lowered, offset);
        if (!opening || follows_word(lowered, offset)) {
            offset += opening ? opening->written.size() : 1;
            continue;
        }
        auto const word = up_to_stopper(text.substr(offset));
        auto const written = without_punctuation(word);
        auto address = std::string(opening->implied_scheme).append(written);
        if (auto const url = Url::parse(address); url && url->is_web() && shows_its_host(*url, written))
            links.push_back({{offset, offset + written.size()}, std::move(address)});
        offset += word.size();
    }
    return links;
}

} // namespace ui
