#pragma once

#include "toolkit/internal/drawing/text_block.h"

namespace toolkit {

/// A text shaped once, and wrapped at the few widths that were last asked for.
class ShapedText {
public:
    ShapedText(std::string_view, TextStyle const&, std::span<Run const>, size_t quote);

    std::string_view text() const { return styled_->text; }
    TextBlock const& unwrapped() const { return *unwrapped_; }
    /// The text wrapped or cut as its style says, if it is wider than `width`.
    std::shared_ptr<TextBlock const> within(float width);
    /// The least width at which no ordinary word is broken.
    float narrowest();
    std::span<ShapedLine::Glyph const> glyphs();

private:
    std::shared_ptr<StyledText const> styled_;
    std::shared_ptr<TextBlock const> unwrapped_;
    std::vector<std::pair<float, std::shared_ptr<TextBlock const>>> fitted_;
    std::optional<float> narrowest_;
    std::optional<std::vector<ShapedLine::Glyph>> glyphs_;
};

/// Returns the shaped text from the cache of the current window, if there is a window.
std::shared_ptr<ShapedText> shape(std::string_view, TextStyle const&, std::span<Run const>, size_t quote);

/// The only implementation of `ShapedLine`.
class SingleLine final : public ShapedLine {
public:
    SingleLine(std::shared_ptr<ShapedText> shaped, Color color) : shaped_(std::move(shaped)), color_(color) {}

    float width() const override { return shaped_->unwrapped().width(); }
    float height() const override { return shaped_->unwrapped().height(); }
    std::span<Glyph const> glyphs() const override { return shaped_->glyphs(); }
    float x_at(size_t index) const override;
    size_t index_at(float x) const override { return shaped_->unwrapped().hit({x, 0}, {}).nearest; }
    std::optional<size_t> index_under(float x) const override;

    std::string_view text() const { return shaped_->text(); }
    RenderNode paint(Point corner) const { return shaped_->unwrapped().paint(color_, {}, corner); }

private:
    std::shared_ptr<ShapedText> shaped_;
    Color color_;
};

} // namespace toolkit
