/*
 * Lays out a styled text with Pango, and answers where its characters are and what they look like.
 * `StyledText` first cleans the text and cuts its overlapping runs into separate pieces.
 * `TextBlock` turns these into a layout and keeps the resulting lines, from which it hits,
 * measures and paints. Callers count bytes in the cleaned text, but the layout may hold an extra
 * mark, so every offset passes through `to_layout` or `from_layout` on its way. Painted blocks are
 * cached at the origin and moved to where they are wanted.
 */
#include "toolkit/internal/drawing/text_block.h"

#include "system/strings.h"
#include "system/unicode.h"

#include <cmath>

namespace toolkit {
namespace {

constexpr size_t paintings_kept = 4;
constexpr float underline_below_baseline = 2;
constexpr float strike_above_baseline = 0.3f; ///< of the font size
/// How far ordinary letters of any script may reach beyond their line, in line heights.
constexpr float ordinary_overhang = 0.25f;

/// A character and its replacement, which has the same number of bytes.
using StandIn = std::pair<std::string_view, std::string_view>;

/// Characters that reorder text. They are ignored, because untrusted text could otherwise look different from what is
/// opened, sent or copied.
constexpr char const* direction_controls[] = {"\u202a", "\u202b", "\u202c", "\u202d", "\u202e",
                                              "\u2066", "\u2067", "\u2068", "\u2069"};
// Invisible, and three bytes long like each of the controls it replaces.
constexpr std::string_view word_joiner = "\u2060";
/// The text after this mark takes its direction from its first letter, without reordering the text before the mark.
constexpr std::string_view direction_mark = "\u2068";
// The lengths in UTF-8 match in each pair: one byte for the first four, two for U+0085, and three
// for the last two.
constexpr StandIn spaces_for_line_breaks[] = {{"\n", " "},         {"\r", " "},          {"\v", " "},
                                              {"\f", " "},         {"\u0085", "\u00a0"}, {"\u2028", "\u2005"},
                                              {"\u2029", "\u2005"}};

float in_pixels(int pango_units)
{
    return static_cast<float>(pango_units) / PANGO_SCALE;
}

int in_pango_units(float pixels)
{
    // Multiplied by Pango's scale of 1024, this still fits into an `int`.
    constexpr float farthest = 1e6;
    return static_cast<int>(std::clamp(pixels, -farthest, farthest) * PANGO_SCALE);
}

/// Replaces characters by others of the same length, so that the caller's offsets stay valid.
std::string displayable(std::string_view original, bool one_paragraph)
{
    std::string text(original);
    char const* broken = text.data();
    // Each round stops at the first invalid byte, overwrites it and goes on from there. Zero bytes
    // count as invalid too.
    while (!g_utf8_validate_len(broken, static_cast<size_t>(text.data() + text.size() - broken), &broken))
        text[static_cast<size_t>(broken - text.data())] = '?';
    for (std::string_view const control : direction_controls)
        text = strings::replace_all(text, control, word_joiner);
    if (one_paragraph)
        for (auto const& [line_break, space] : spaces_for_line_breaks)
            text = strings::replace_all(text, line_break, space);
    return text;
}

/// Right-to-left letters begin at U+0590, which is 0xd6 0x90 in UTF-8.
bool may_be_rtl(std::string_view text)
{
    // Many other characters pass this test as well, such as "€", which begins with 0xe2. They cost
    // no more than a needless mark.
    return std::ranges::any_of(text, [](char byte) { return static_cast<uint8_t>(byte) >= 0xd6; });
}

// With the mark at 10, byte 9 stays 9 and byte 10 becomes 13, since the mark is three bytes long.
// Without a mark, `mark` is the largest number and nothing is shifted.
int to_layout(StyledText const& styled, size_t offset)
{
    return static_cast<int>(offset < styled.mark ? offset : offset + direction_mark.size());
}

// The inverse of `to_layout`. With the mark at 10, the bytes 10 to 13 of the layout all give 10,
// so a position inside the mark falls on the letter after it, and 14 gives 11.
size_t from_layout(StyledText const& styled, int index)
{
    auto const offset = static_cast<size_t>(index);
    return offset <= styled.mark ? offset : std::max(styled.mark, offset - direction_mark.size());
}

// A run changes only what it sets, so a later run wins for colours, family and weight. The flags
// add up: a later run can't switch off italics.
void restyle(Run& piece, Run const& run)
{
    for (Color Run::*color : {&Run::color, &Run::background, &Run::line_color})
        if (run.*color != Color{})
            piece.*color = run.*color;
    for (bool Run::*flag : {&Run::italic, &Run::underline, &Run::strike})
        piece.*flag |= run.*flag;
    if (run.family)
        piece.family = run.family;
    if (run.weight)
        piece.weight = run.weight;
}

// Runs from 0 to 10 and from 5 to 15 give the cuts 0, 5, 10 and 15, and so three pieces, of which
// the middle one gets both looks. A gap between two runs becomes a piece without a look of its
// own. Offsets inside a character move back to its start.
std::vector<Run> cut_into_pieces(std::string_view text, std::span<Run const> runs)
{
    auto const boundary = [=](size_t offset) { return unicode::floor_boundary(text, offset); };
    std::vector<size_t> cuts;
    for (Run const& run : runs)
        cuts.insert(cuts.end(), {boundary(run.begin), boundary(run.end)});
    std::ranges::sort(cuts);
    cuts.erase(std::unique(cuts.begin(), cuts.end()), cuts.end());

    std::vector<Run> pieces;
    for (size_t index = 1; index < cuts.size(); ++index)
        pieces.push_back({cuts[index - 1], cuts[index]});
    for (Run const& run : runs) {
        // The start of each run is one of the cuts, so this finds the piece that begins exactly
        // there, or none if the run is empty and lies at the last cut.
        auto piece = std::ranges::lower_bound(pieces, boundary(run.begin), {}, &Run::begin);
        for (; piece != pieces.end() && piece->end <= boundary(run.end); ++piece)
            restyle(*piece, run);
    }
    return pieces;
}

Owned<PangoAttrList, pango_attr_list_unref> attributes_of(StyledText const& styled)
{
    Owned<PangoAttrList, pango_attr_list_unref> list(pango_attr_list_new());
    // Otherwise Pango may add a hyphen where it breaks a word, which would look like a part of an
    // address.
    pango_attr_list_insert(list.get(), pango_attr_insert_hyphens_new(FALSE));
    TextStyle const& style = styled.style;
    // The number wraps around after 65535 pieces, but neighbours still differ.
    guint16 number = 0;
    for (Run const& piece : styled.pieces) {
        auto const add = [&](PangoAttribute* attribute) {
            attribute->start_index = static_cast<guint>(to_layout(styled, piece.begin));
            attribute->end_index = static_cast<guint>(to_layout(styled, piece.end));
            pango_attr_list_insert(list.get(), attribute);
        };
        // A different colour for each piece makes Pango start a new run there. These colours are never drawn.
        add(pango_attr_foreground_new(++number, 0, 0));
        // Pieces without a font of their own use the layout's font.
        if (piece.family || piece.weight || piece.italic) {
            Face const& own = face(piece.family.value_or(style.family), style.size,
                                   piece.weight ? piece.weight : style.weight, piece.italic || style.italic);
            add(pango_attr_font_desc_new(own.description.get()));
        }
    }
    return list;
}

Run piece_at(StyledText const& styled, size_t offset)
{
    // Finds the first piece that ends after the offset. It may also begin after it, if the offset
    // lies before all pieces, and then a plain `Run` is returned.
    auto const piece = std::ranges::upper_bound(styled.pieces, offset, {}, &Run::end);
    return piece != styled.pieces.end() && piece->begin <= offset ? *piece : Run{};
}

/// The runs of glyphs of a line, from left to right.
std::vector<PangoGlyphItem const*> runs_of(PangoLayoutLine const& line)
{
    std::vector<PangoGlyphItem const*> runs;
    for (GSList const* link = line.runs; link; link = link->next)
        runs.push_back(static_cast<PangoGlyphItem const*>(link->data));
    return runs;
}

} // namespace

// `pieces` and `mark` are made from the cleaned text, and `mark` also from `quoted`, so the order
// of these members in the class matters. A quote at 0 covers the whole text, and one at or past
// the end means that there is none.
StyledText::StyledText(std::string_view original, TextStyle const& text_style, std::span<Run const> runs, size_t quote)
    : text(displayable(original, text_style.ellipsis || text_style.nowrap)), style(text_style),
      pieces(cut_into_pieces(text, runs)), quoted(quote == 0),
      mark(!quoted && quote < text.size() && may_be_rtl(text) ? unicode::floor_boundary(text, quote) : text.npos)
{}

TextBlock::TextBlock(std::shared_ptr<StyledText const> styled, std::optional<float> width)
    : styled_(std::move(styled)), layout_(pango_layout_new(text_context())), line_height_(styled_->style.line())
{
    TextStyle const& style = styled_->style;
    Face const& font = face(style.family, style.size, style.weight, style.italic);
    // Centres the font's height in the line. With a line of 20, an ascent of 12 and a descent of
    // 4, the baseline is at 14, which leaves 2 above and 2 below.
    baseline_ = std::round((line_height_ + font.ascent - font.descent) / 2);

    PangoLayout* layout = layout_.get();
    pango_layout_set_font_description(layout, font.description.get());
    pango_layout_set_auto_dir(layout, styled_->quoted);
    // The attributes already count the mark, which is inserted just below.
    pango_layout_set_attributes(layout, attributes_of(*styled_).get());
    std::string marked = styled_->text;
    if (styled_->mark != marked.npos)
        marked.insert(styled_->mark, direction_mark);
    pango_layout_set_text(layout, marked.data(), static_cast<int>(marked.size()));
    if (width) {
        // Pango takes -1 as no limit at all, so a box without any room still gets one pixel.
        pango_layout_set_width(layout, in_pango_units(std::max(*width, 1.f)));
        pango_layout_set_wrap(layout, PANGO_WRAP_WORD_CHAR);
        if (style.ellipsis) {
            // Pango counts these lines for each paragraph. The limit holds for the whole text
            // because `displayable` has replaced the line breaks of a text with an ellipsis.
            pango_layout_set_height(layout, -style.ellipsis); // in lines
            pango_layout_set_ellipsize(layout, PANGO_ELLIPSIZE_END);
        }
    }

    // The lines belong to the layout, so the pointers stay good as long as `layout_` lives
    // unchanged. Even an empty text has one line, on which `hit` relies.
    for (GSList const* link = pango_layout_get_lines_readonly(layout); link; link = link->next) {
        Line& line = lines_.emplace_back(Line{static_cast<PangoLayoutLine*>(link->data), 0});
        for (PangoGlyphItem const* run : runs_of(*line.pango))
            line.width += in_pixels(pango_glyph_string_get_width(run->glyphs));
        // Rounded up, so that a box of this width holds the text.
        width_ = std::max(width_, std::ceil(line.width));
    }
}

float TextBlock::Line::left(Box box) const
{
    // A line wider than its box starts at the left edge, whatever the alignment.
    float const spare = std::max(box.width - width, 0.f);
    return std::round(box.align == Align::Center ? spare / 2 : box.align == Align::End ? spare : 0);
}

TextBlock::Hit TextBlock::hit(Point point, Box box) const
{
    float const last = static_cast<float>(lines_.size() - 1);
    // Points above or below the text go to the first or last line. With lines of 20, a y of 45 is
    // 2.25 lines down and so in the third.
    Line const& line = lines_[static_cast<size_t>(std::clamp(point.y / line_height_, 0.f, last))];
    float const x = point.x - line.left(box);
    int index = 0, trailing = 0;
    bool const on_line = pango_layout_line_x_to_index(line.pango, in_pango_units(x), &index, &trailing);

    auto const character = from_layout(*styled_, index);
    size_t nearest = character;
    // On the far half of a character Pango reports how many code points lead to its other edge,
    // since one visible character may consist of several.
    for (; trailing > 0 && nearest < styled_->text.size(); --trailing)
        unicode::next_character(styled_->text, nearest);
    // To the right of a line, the nearest boundary is the line's end.
    if (x >= line.width)
        nearest = from_layout(*styled_, line.pango->start_index + line.pango->length);
    return {nearest, character, on_line && point.y >= 0 && point.y < height()};
}

Rect TextBlock::bounds_of(size_t begin, size_t end, Box box) const
{
    auto const offset = [this](size_t index) {
        return to_layout(*styled_, unicode::floor_boundary(styled_->text, index));
    };
    int number = 0, left = 0, right = 0;
    pango_layout_index_to_line_x(layout_.get(), offset(begin), FALSE, &number, &left);
    Line const& line = lines_[static_cast<size_t>(number)];
    // A range that goes on in later lines is cut at the end of this one, since a position is
    // meaningful in its own line only.
    pango_layout_line_index_to_x(line.pango, std::min(offset(end), line.pango->start_index + line.pango->length), FALSE,
                                 &right);
    return {line.left(box) + in_pixels(left), static_cast<float>(number) * line_height_, in_pixels(right - left),
            line_height_};
}

std::vector<ShapedLine::Glyph> TextBlock::glyphs() const
{
    std::vector<ShapedLine::Glyph> glyphs;
    for (Line const& line : lines_) {
        // The sum is kept in Pango's whole units, so no rounding errors build up. It restarts in
        // each line, and `ShapedText::narrowest` takes an x of 0 as the start of a word.
        int x = 0;
        for (PangoGlyphItem const* run : runs_of(*line.pango)) {
            for (int index = 0; index < run->glyphs->num_glyphs; ++index) {
                // The clusters count from the start of their run, so its offset is added. Glyphs
                // that form one character together share an index.
                glyphs.push_back(
                    {from_layout(*styled_, run->item->offset + run->glyphs->log_clusters[index]), in_pixels(x)});
                x += run->glyphs->glyphs[index].geometry.width;
            }
        }
    }
    return glyphs;
}

RenderNode TextBlock::paint(Color color, Box box, Point corner) const
{
    // The width has no effect on lines at the start, so boxes of all widths can share one
    // painting.
    if (box.align == Align::Start)
        box.width = 0;
    for (Painting& painting : paintings_)
        if (painting.color == color && painting.box == box)
            return painting.node.at(corner);

    // Backgrounds are collected apart and drawn first, so that none of them covers a letter that
    // reaches over from a neighbouring piece or line.
    std::vector<RenderNode> behind, ink;
    float top = 0;
    for (Line const& line : lines_) {
        // Only the drawn position is rounded, not the sum. Lines of 20.4 begin at 0, 20 and 41, so
        // the error stays below a pixel.
        paint_line(line, {line.left(box), std::round(top)}, color, behind, ink);
        top += line_height_;
    }
    behind.push_back(within_lines(render::group(ink)));

    // The oldest painting makes room.
    if (paintings_.size() == paintings_kept)
        paintings_.erase(paintings_.begin());
    return paintings_.emplace_back(Painting{color, box, render::Movable(render::group(behind))}).node.at(corner);
}

/// Clips letters with many stacked marks, which would cover the lines above.
RenderNode TextBlock::within_lines(RenderNode ink) const
{
    if (!ink)
        return ink;
    Rect const drawn = render::pixels_of(ink);
    // The larger of the parts that stick out above the first line and below the last. With lines
    // of 20, up to 5 pixels are left alone.
    float const overhang = std::max(-drawn.y, drawn.bottom() - height());
    return overhang <= ordinary_overhang * line_height_
               ? std::move(ink)
               : render::clipped(std::move(ink), {drawn.x, 0, drawn.w, height()});
}

void TextBlock::paint_line(Line const& line, Point corner, Color plain, std::vector<RenderNode>& behind,
                           std::vector<RenderNode>& ink) const
{
    graphene_point_t pen{corner.x, corner.y + baseline_};
    for (PangoGlyphItem const* run : runs_of(*line.pango)) {
        // One lookup is enough for the whole run, because `attributes_of` makes a new run begin at
        // each piece.
        Run const piece = piece_at(*styled_, from_layout(*styled_, run->item->offset));
        float const width = in_pixels(pango_glyph_string_get_width(run->glyphs));
        Color const color = piece.color != Color{} ? piece.color : plain;
        GdkRGBA const rgba = render::to_rgba(color);
        behind.push_back(render::filled({pen.x, corner.y, width, line_height_}, piece.background));
        ink.emplace_back(gsk_text_node_new(run->item->analysis.font, run->glyphs, &rgba, &pen));

        auto const rule = [&](float y) {
            // A whole-pixel position keeps the thin line sharp. For a font size of 15 and a
            // baseline at 14, the strike is at 9.5 and is drawn at 10.
            ink.push_back(render::filled({pen.x, std::round(y), width, 1},
                                         piece.line_color != Color{} ? piece.line_color : color));
        };
        if (piece.underline || styled_->style.underline)
            rule(pen.y + underline_below_baseline);
        if (piece.strike)
            rule(pen.y - styled_->style.size * strike_above_baseline);
        pen.x += width;
    }
}

} // namespace toolkit
