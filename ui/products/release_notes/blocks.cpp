/*
 * Turns release notes into blocks by the name of their format, and holds the simple conversions
 * for plain text and HTML.
 */
#include "ui/products/release_notes/blocks.h"

#include "system/strings.h"
#include "system/unicode.h"
#include "ui/products/release_notes/markdown.h"

#include <algorithm>

namespace ui::release_notes {

std::vector<NoteBlock> markdown_blocks(std::string_view text, std::string_view format)
{
    auto const mentions = [name = strings::ascii_lower(format)](char const* word) {
        return name.find(word) != name.npos;
    };
    // Markdown is tested first, so a format that mentions both is parsed as Markdown, which copes
    // with HTML tags as well.
    if (mentions("markdown"))
        return parse_markdown(text);
    if (mentions("html"))
        return plain_paragraphs(strip_html_tags(text));
    return plain_paragraphs(text);
}

std::vector<NoteBlock> plain_paragraphs(std::string_view text)
{
    constexpr std::string_view empty_line = "\n\n";
    std::vector<NoteBlock> blocks;
    for (std::size_t begin = 0; begin < text.size();) {
        // Without the limit, a failed search would return npos, and adding 2 to that wraps around
        // to 1, so the loop would never end.
        auto const end = std::min(text.find(empty_line, begin), text.size());
        if (auto const paragraph = unicode::trim(text.substr(begin, end - begin)); !paragraph.empty())
            blocks.push_back({NoteBlock::Paragraph{}, std::string(paragraph)});
        begin = end + empty_line.size();
    }
    return blocks;
}

std::string strip_html_tags(std::string_view html)
{
    std::string text;
    bool in_tag = false;
    for (char const c : html) {
        // Both brackets are dropped wherever they stand, so "b > c" loses its ">". A "<" that is
        // never closed drops the rest of the text.
        if (c == '<' || c == '>')
            in_tag = c == '<';
        else if (!in_tag)
            text += c;
    }
    return text;
}

} // namespace ui::release_notes
