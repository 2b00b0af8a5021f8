/*
 * Keeps the costly results of shaping a text, so that measuring, wrapping and painting can share
 * them. `shape` looks the text up in the window's cache by a key of all its inputs. The
 * `ShapedText` found there holds one unwrapped block and makes wrapped blocks, glyph positions and
 * the least width on demand. `SingleLine` answers its questions from the unwrapped block alone.
 */
#include "toolkit/internal/drawing/shaped_text.h"

#include "toolkit/internal/drawing/renderer.h"
#include "toolkit/internal/scene/scene.h"

#include <cmath>

namespace toolkit {
namespace {

constexpr size_t widths_kept = 4;

/// In font sizes. A longer word, such as an address, is broken instead of widening its box.
constexpr float longest_ordinary_word = 12;

/// Everything that a shaped text and its cached paintings depend on.
std::string const& cache_key(std::string_view text, TextStyle const& style, std::span<Run const> runs, size_t quote)
{
    // The buffer is reused to save allocations, so the returned reference is good only until the
    // next call.
    static std::string key;
    key.clear();
    append_to_key(key, style.family, style.size, style.line_height, style.weight, style.italic, style.underline,
                  style.nowrap, style.ellipsis, quote, runs.size());
    for (Run const& run : runs)
        append_to_key(key, run.begin, run.end, run.color, run.background, run.line_color,
                      run.family.value_or(style.family), run.weight, run.italic, run.underline, run.strike);
    return key.append(text);
}

} // namespace

ShapedText::ShapedText(std::string_view text, TextStyle const& style, std::span<Run const> runs, size_t quote)
    : styled_(std::make_shared<StyledText>(text, style, runs, quote)),
      unwrapped_(std::make_shared<TextBlock>(styled_, std::nullopt))
{}

std::shared_ptr<TextBlock const> ShapedText::within(float width)
{
    // Rounding errors may leave a box slightly narrower than its text.
    constexpr float tolerance = 0.05f;
    // Whole widths let the search below compare exactly: 99.97 becomes 100, but 99.9 becomes 99.
    width = std::floor(width + tolerance);
    if (unwrapped_->width() <= width || (styled_->style.nowrap && !styled_->style.ellipsis))
        return unwrapped_;
    for (auto const& [fitted_width, block] : fitted_)
        if (fitted_width == width)
            return block;
    // The block that was made first makes room, even if it was just used.
    if (fitted_.size() == widths_kept)
        fitted_.erase(fitted_.begin());
    return fitted_.emplace_back(width, std::make_shared<TextBlock>(styled_, width)).second;
}

float ShapedText::narrowest()
{
    TextStyle const& style = styled_->style;
    if (style.ellipsis || style.nowrap)
        return style.ellipsis ? 0 : unwrapped_->width();
    if (narrowest_)
        return *narrowest_;

    float longest = 0;
    std::optional<float> word_start;
    // A word ends where the next glyph begins. With glyphs of "ab cd" at 0, 8, 16, 20 and 28, the
    // space at 16 ends a word 16 wide.
    for (auto const& [index, x] : glyphs()) {
        longest = std::max(longest, x - word_start.value_or(x));
        if (text()[index] == ' ')
            word_start.reset();
        else if (!word_start || x == 0)
            word_start = x;
    }
    // No glyph follows the last word, so the block's width is its end. An empty text gives 0.
    longest = std::max(longest, unwrapped_->width() - word_start.value_or(unwrapped_->width()));
    return narrowest_.emplace(std::ceil(std::min(longest, longest_ordinary_word * style.size)));
}

std::span<ShapedLine::Glyph const> ShapedText::glyphs()
{
    if (!glyphs_)
        glyphs_ = unwrapped_->glyphs();
    return *glyphs_;
}

std::shared_ptr<ShapedText> shape(std::string_view text, TextStyle const& style, std::span<Run const> runs,
                                  size_t quote)
{
    Scene* scene = Scene::current_if_any();
    if (!scene)
        return std::make_shared<ShapedText>(text, style, runs, quote);
    // This is a reference into the cache, so filling it below also serves later calls with the
    // same key.
    auto& shaped = scene->renderer().texts[cache_key(text, style, runs, quote)];
    if (!shaped) {
        shaped = std::make_shared<ShapedText>(text, style, runs, quote);
        ++scene->counts().texts_shaped;
    }
    return shaped;
}

float SingleLine::x_at(size_t index) const
{
    // An empty range has its left edge at the wanted character.
    return index >= text().size() ? width() : shaped_->unwrapped().bounds_of(index, index, {}).x;
}

std::optional<size_t> SingleLine::index_under(float x) const
{
    if (x >= width())
        return {};
    return shaped_->unwrapped().hit({x, 0}, {}).character;
}

std::shared_ptr<ShapedLine const> shape_line(std::string_view text, TextStyle const& style, Items<Run> runs)
{
    TextStyle one_line = style;
    // This turns line breaks into spaces. Nothing is cut, since `SingleLine` uses the unwrapped
    // block.
    one_line.ellipsis = 1;
    return std::make_shared<SingleLine>(shape(text, one_line, runs, 0), style.color);
}

} // namespace toolkit
