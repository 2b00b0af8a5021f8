#include "ui/products/release_notes/view.h"

#include "ui/foundation/fonts.h"
#include "ui/foundation/selectable_text.h"
#include "ui/products/release_notes/style.h"

#include <algorithm>

namespace ui {

using namespace toolkit;

namespace {

struct HeadingScale {
    float size, line_height, above, below;
};

/// Indexed by heading level. Deeper levels use the last entry.
constexpr std::array<HeadingScale, 3> heading_scales{{{20, 28, 0, 20}, {17, 25, 22, 14}, {15, 23, 20, 12}}};

constexpr float quote_indent = 12;
constexpr float list_indent = 18;
constexpr float deepest_indent = 200;
constexpr float paragraph_gap = 16;

/// The indent of a nested block, limited so that there is room for its text.
float indent(int quote_depth, int list_depth = 0)
{
    return std::min(quote_indent * quote_depth + list_indent * list_depth, deepest_indent);
}

Run text_run(StyledRun const& styled, ReleaseNotesStyle const& style)
{
    Run run{.begin = styled.start, .end = styled.end};
    switch (styled.style) {
    case InlineStyle::Emphasis: run.italic = true; break;
    case InlineStyle::Strong:
        run.weight = fonts::bold;
        run.color = style.strong_color;
        break;
    case InlineStyle::Strikethrough:
        run.strike = true;
        run.line_color = style.muted_color;
        break;
    case InlineStyle::Code:
        run.family = fonts::code;
        run.color = style.code_color;
        break;
    case InlineStyle::Link: run.color = style.accent_color; break;
    }
    return run;
}

Element block_text(std::size_t index, ReleaseNotes const& notes, ReleaseNotesStyle const& style)
{
    auto const& block = notes.blocks()[index];
    // The line feed that ends a code block would draw an empty line.
    auto const shown = std::string_view(block.text).substr(0, block.text.find_last_not_of('\n') + 1);
    TranscriptText content{
        .text = shown, .row_key = index, .selection = notes.selection(), .selection_color = style.selection_color};
    for (auto const& run : block.runs) {
        content.runs.push_back(text_run(run, style));
        if (run.style == InlineStyle::Link)
            content.links.push_back({{run.start, run.end}, run.url});
    }
    return selectable_text({"release-notes-text", index}, std::move(content));
}

/// Puts the text of a block into the box for its kind.
struct BlockBox {
    ReleaseNotesStyle const& style;
    Element text;

    Element operator()(NoteBlock::Heading heading) const
    {
        auto const scale = heading_scales[std::clamp<int>(heading.level, 1, heading_scales.size()) - 1];
        return div()
            .margin(scale.above, 0, scale.below, 0)
            .font(style.heading_family)
            .weight(fonts::bold)
            .font_size(scale.size)
            .line_height(scale.line_height)
            .color(style.heading_color)
            .child(text);
    }

    Element operator()(NoteBlock::Paragraph paragraph) const
    {
        if (paragraph.quote_depth == 0)
            return div().margin_bottom(paragraph_gap).child(text);
        return div()
            .margin(20, 0, 20, 0)
            .pad(10, 14, 10, 14 + indent(paragraph.quote_depth - 1))
            .color(style.muted_color)
            .child(div().absolute().top(0).bottom(0).left(0).w(3).bg(style.accent_color))
            .child(text);
    }

    Element operator()(NoteBlock::ListItem const& item) const
    {
        return div()
            .row()
            .items(Align::Start)
            .margin(0, 0, 8, 26 + indent(item.quote_depth, item.depth))
            .child(div().min_w(22).pad(0, 4, 0, 0).fixed().color(style.accent_color).child(item.marker))
            .child(div().flex1().min_w(0).child(text));
    }

    Element operator()(NoteBlock::CodeBlock code) const
    {
        return div()
            .margin(0, 0, paragraph_gap, indent(code.quote_depth))
            .pad_x(12)
            .pad_y(9)
            .bg(style.code_background)
            .border(1, style.code_border)
            .font(fonts::code)
            .font_size(12)
            .line_height(20)
            .color(style.code_color)
            .child(text);
    }

    Element operator()(NoteBlock::TableRow row) const
    {
        auto const box = div().pad_x(8).pad_y(6).border(0, 0, 1, 0, style.table_rule).child(text);
        return row.header ? box.weight(fonts::bold).color(style.heading_color) : box;
    }

    Element operator()(NoteBlock::Rule) const { return div().h(1).margin(18, 0, 18, 0).bg(style.rule_color); }
};

} // namespace

Element release_notes_view(ReleaseNotes const& notes, ProductKind product)
{
    auto const& style = ReleaseNotesStyle::of(product);
    auto const column =
        div().w(pct(100)).fixed().font(fonts::body).font_size(14).line_height(22).color(style.text_color);
    for (std::size_t index = 0; index < notes.blocks().size(); ++index)
        column.child(std::visit(BlockBox{style, block_text(index, notes, style)}, notes.blocks()[index].kind));
    return selection_area(column, notes.selection());
}

} // namespace ui
