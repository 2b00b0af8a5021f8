/*
 * Parses Markdown with cmark-gfm and flattens the document tree into a list of blocks with styled
 * ranges. `parse_markdown` walks the tree with an iterator, not by recursion, and passes each step
 * to `NoteBuilder`. The builder keeps one open block that collects text; a new block or the end of
 * a container finishes it. Lists, quotes and styles are tracked beside it, so entering and leaving
 * must come in document order, and `finish` comes last.
 */
#include "ui/products/release_notes/markdown.h"

#include "system/unicode.h"

#include <cmark-gfm-core-extensions.h>
#include <cmark-gfm.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <set>
#include <utility>

namespace ui::release_notes {
namespace {

// The separator becomes part of a row's text, so the offsets of runs in later cells count it too.
constexpr std::string_view cell_separator = "    |    ";

/// Identifies a node of an extension by name, since its type number is only assigned at run time.
bool is_named(cmark_node* node, std::string_view name)
{
    return cmark_node_get_type_string(node) == name;
}

/// Turns the nodes of a document, entered and left in order, into a flat list of blocks.
class NoteBuilder {
public:
    void enter(cmark_node*);
    void leave(cmark_node*);

    std::vector<NoteBlock> finish()
    {
        finish_block();
        return std::move(blocks_);
    }

private:
    void enter_extension(cmark_node*);
    void begin_item(cmark_node*);
    void begin_block(NoteBlock::Kind);
    void finish_block();
    NoteBlock& block_for_text();
    void push_text(std::string_view);
    void push_style(InlineStyle, std::string_view url = {});
    void pop_style();

    std::vector<NoteBlock> blocks_;
    std::optional<NoteBlock> open_block_;
    // The size of this stack also gives the depth of an item.
    std::vector<std::optional<int>> lists_;          ///< for each open list, the number of its next item, if numbered
    std::optional<NoteBlock::ListItem> item_;        ///< the open list item, whose marker goes to its first block
    // Holds indices because `runs` may move its elements when it grows.
    std::vector<std::optional<std::size_t>> styles_; ///< for each open style, the index of its run, if any
    std::set<InlineStyle> styles_in_force_;
    int quote_depth_ = 0;
};

void NoteBuilder::enter(cmark_node* node)
{
    switch (cmark_node_get_type(node)) {
    case CMARK_NODE_HEADING: return begin_block(NoteBlock::Heading{cmark_node_get_heading_level(node)});
    // The iterator reports leaf nodes such as rules, code and text only on entry. They must
    // therefore be completed here, as `leave` never sees them.
    case CMARK_NODE_THEMATIC_BREAK: begin_block(NoteBlock::Rule{}); return finish_block();
    case CMARK_NODE_CODE_BLOCK:
        begin_block(NoteBlock::CodeBlock{quote_depth_});
        push_text(cmark_node_get_literal(node));
        return finish_block();
    case CMARK_NODE_BLOCK_QUOTE:
        finish_block();
        ++quote_depth_;
        return;
    case CMARK_NODE_LIST:
        finish_block();
        lists_.emplace_back();
        if (cmark_node_get_list_type(node) == CMARK_ORDERED_LIST)
            lists_.back() = cmark_node_get_list_start(node);
        return;
    case CMARK_NODE_ITEM: return begin_item(node);
    // The text joins the open block or opens one, but does not finish it. A paragraph that follows
    // is added to the same block: "<div>a</div>\n\nb" gives "a\nb".
    case CMARK_NODE_HTML_BLOCK: return push_text(strip_html_tags(cmark_node_get_literal(node)));
    case CMARK_NODE_TEXT: return push_text(cmark_node_get_literal(node));
    case CMARK_NODE_SOFTBREAK: return push_text(" ");
    case CMARK_NODE_LINEBREAK: return push_text("\n");
    case CMARK_NODE_CODE:
        push_style(InlineStyle::Code);
        push_text(cmark_node_get_literal(node));
        return pop_style();
    case CMARK_NODE_EMPH: return push_style(InlineStyle::Emphasis);
    case CMARK_NODE_STRONG: return push_style(InlineStyle::Strong);
    case CMARK_NODE_LINK:
    case CMARK_NODE_IMAGE: return push_style(InlineStyle::Link, cmark_node_get_url(node));
    // Paragraphs end up here too and match no name; their block is opened by the first piece of
    // text.
    default: return enter_extension(node);
    }
}

void NoteBuilder::enter_extension(cmark_node* node)
{
    if (is_named(node, "strikethrough"))
        push_style(InlineStyle::Strikethrough);
    else if (is_named(node, "table_header") || is_named(node, "table_row"))
        begin_block(NoteBlock::TableRow{.header = is_named(node, "table_header")});
    else if (is_named(node, "table_cell") && cmark_node_previous(node))
        push_text(cell_separator);
}

void NoteBuilder::leave(cmark_node* node)
{
    auto const type = cmark_node_get_type(node);
    // The mask also recognises strikethrough, whose number is assigned at run time. The inline
    // nodes that are left each pushed one style on entry, so the stack stays balanced.
    if ((type & CMARK_NODE_TYPE_MASK) == CMARK_NODE_TYPE_INLINE)
        return pop_style();
    // The cells of a row share one block, which would otherwise end after the first cell.
    if (is_named(node, "table_cell"))
        return;

    finish_block();
    if (type == CMARK_NODE_BLOCK_QUOTE)
        --quote_depth_;
    else if (type == CMARK_NODE_LIST)
        lists_.pop_back();
    else if (type == CMARK_NODE_ITEM)
        item_.reset();
}

void NoteBuilder::begin_item(cmark_node* node)
{
    finish_block();
    auto& number = lists_.back();
    // The number advances for each item, whatever the source says: a list that starts at 3
    // continues with 4. It also advances when a checkbox then replaces the marker.
    std::string marker = number ? std::to_string((*number)++) + "." : "•";
    if (is_named(node, "tasklist"))
        marker = cmark_gfm_extensions_get_tasklist_item_checked(node) ? "☑" : "☐";
    item_ = {.marker = std::move(marker), .depth = static_cast<int>(lists_.size()) - 1};
}

void NoteBuilder::begin_block(NoteBlock::Kind kind)
{
    finish_block();
    open_block_ = NoteBlock{std::move(kind)};
}

void NoteBuilder::finish_block()
{
    auto block = std::exchange(open_block_, std::nullopt);
    if (!block)
        return;
    // A row of empty cells still takes its place in the table, and a rule has no text at all.
    // Other blocks are dropped when blank.
    bool const needs_no_text = std::holds_alternative<NoteBlock::Rule>(block->kind) ||
                               std::holds_alternative<NoteBlock::TableRow>(block->kind);
    if (needs_no_text || !unicode::trim(block->text).empty())
        blocks_.push_back(std::move(*block));
}

NoteBlock& NoteBuilder::block_for_text()
{
    if (!open_block_ && item_)
        begin_block(NoteBlock::ListItem{std::exchange(item_->marker, {}), item_->depth, quote_depth_});
    else if (!open_block_)
        begin_block(NoteBlock::Paragraph{quote_depth_});
    return *open_block_;
}

void NoteBuilder::push_text(std::string_view piece)
{
    if (!piece.empty())
        block_for_text().text += piece;
}

// A style nested in itself changes nothing and gets no run, so that deeply nested text still has few runs.
void NoteBuilder::push_style(InlineStyle style, std::string_view url)
{
    if (!styles_in_force_.insert(style).second)
        return styles_.push_back(std::nullopt);
    auto& block = block_for_text();
    // The index is taken before the run is added and therefore points at the new one. Its end is
    // set in `pop_style`.
    styles_.push_back(block.runs.size());
    block.runs.push_back({.style = style, .start = block.text.size(), .url = std::string(url)});
}

void NoteBuilder::pop_style()
{
    auto const index = styles_.back();
    styles_.pop_back();
    if (!index)
        return;
    auto& run = open_block_->runs[*index];
    styles_in_force_.erase(run.style);
    run.end = open_block_->text.size();
    // An empty run is removed, as for a link without a label. Runs inside it covered no text
    // either, so cutting the list off here loses nothing.
    if (run.start == run.end)
        open_block_->runs.resize(*index);
}

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

/// The parser fills each row of a table up to the width of its head, so a few kilobytes can make millions of cells.
bool tables_stay_small(std::string_view text)
{
    constexpr std::size_t most_cells = 20'000;
    std::size_t lines = 1, bars = 0, most_bars = 0;
    for (char const c : text) {
        bool const ends_line = c == '\n' || c == '\r';
        lines += ends_line;
        // The count starts again on each line, so the widest line is multiplied by all lines: 100
        // bars in 200 lines just pass, 101 do not. "\r\n" counts as two lines, which only makes
        // the estimate stricter.
        bars = ends_line ? 0 : bars + (c == '|');
        most_bars = std::max(most_bars, bars);
    }
    return most_bars * lines <= most_cells;
}

Owned<cmark_node> parse_document(std::string_view text)
{
    // The extensions must be registered before they can be found by name below.
    cmark_gfm_core_extensions_ensure_registered();
    // Invalid bytes are replaced by U+FFFD, so the text of the blocks is valid UTF-8.
    Owned<cmark_parser> const parser(cmark_parser_new(CMARK_OPT_VALIDATE_UTF8), cmark_parser_free);
    // Without the extension, an oversized table stays ordinary text and is still shown.
    if (tables_stay_small(text))
        cmark_parser_attach_syntax_extension(parser.get(), cmark_find_syntax_extension("table"));
    for (auto const* name : {"strikethrough", "tasklist"})
        cmark_parser_attach_syntax_extension(parser.get(), cmark_find_syntax_extension(name));
    // An empty view may hold a null pointer. The parser still delivers a document without content.
    if (!text.empty())
        cmark_parser_feed(parser.get(), text.data(), text.size());
    return {cmark_parser_finish(parser.get()), cmark_node_free};
}

} // namespace

std::vector<NoteBlock> parse_markdown(std::string_view text)
{
    auto const document = parse_document(text);
    // Declared after the document, so that the iterator is freed before the tree it walks.
    Owned<cmark_iter> const walk(cmark_iter_new(document.get()), cmark_iter_free);

    NoteBuilder builder;
    for (cmark_event_type step; (step = cmark_iter_next(walk.get())) != CMARK_EVENT_DONE;) {
        if (step == CMARK_EVENT_ENTER)
            builder.enter(cmark_iter_get_node(walk.get()));
        else
            builder.leave(cmark_iter_get_node(walk.get()));
    }
    return builder.finish();
}

} // namespace ui::release_notes
