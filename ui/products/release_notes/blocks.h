#pragma once
#include <cstddef>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace ui {

enum class InlineStyle { Emphasis, Strong, Strikethrough, Code, Link };

/// One style over the bytes [start, end) of a block's text. Runs nest and overlap, outer styles first.
struct StyledRun {
    InlineStyle style;
    std::size_t start = 0;
    std::size_t end = 0;
    std::string url; ///< where a `Link` leads

    bool operator==(StyledRun const&) const = default;
};

/// One block of release notes: its visible text, the styles within the text, and its kind.
struct NoteBlock {
    struct Heading {
        int level = 1;
    };
    struct Paragraph {
        int quote_depth = 0;
    };
    struct ListItem {
        std::string marker; ///< empty for an item's later paragraphs
        int depth = 0;
        int quote_depth = 0;
    };
    struct CodeBlock {
        int quote_depth = 0;
    };
    struct TableRow {
        bool header = false;
    };
    struct Rule {};
    using Kind = std::variant<Heading, Paragraph, ListItem, CodeBlock, TableRow, Rule>;

    Kind kind;
    std::string text;
    std::vector<StyledRun> runs;
};

namespace release_notes {

/// Converts notes as Markdown or HTML when the name of their format mentions either, else as plain text.
std::vector<NoteBlock> markdown_blocks(std::string_view text, std::string_view format);

/// One paragraph for each stretch of text between empty lines.
std::vector<NoteBlock> plain_paragraphs(std::string_view text);

/// Drops everything from a "<" to the next ">". Character references stay as they are written.
std::string strip_html_tags(std::string_view html);

} // namespace release_notes
} // namespace ui
