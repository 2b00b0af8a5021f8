#pragma once

#include "toolkit/canvas.h"
#include "toolkit/internal/drawing/render_nodes.h"

namespace toolkit {

class Renderer;

/// Collects the render nodes of one frame, back to front.
class RenderList final : public Painter {
public:
    /// The look inherited by the element being painted. Opacity is applied to each node: fading groups costs far more.
    struct Ink {
        float opacity = 1;
        Color text_color;
    };

    explicit RenderList(Renderer& renderer) : renderer_(renderer) {}

    void rect(Rect, Color, float radius) override;
    void rect(Rect, Gradient, float radius) override;
    void image(Rect target, Image const& source) override { image(target, source, Tone::Color); }
    void line(ShapedLine const&, Point origin) override;
    void stroke(Items<Point>, float width, Color, Ends) override;
    void fill(Items<Point>, Color) override;
    void fill(Items<Point>, Gradient) override;
    void clip(Rect bounds) override { clip(bounds, {}); }
    void unclip() override;
    Color text_color() const override { return ink.text_color; }

    void rect(Rect, Gradient, Radii);
    void image(Rect, Image const&, Tone);
    void shadow(Rect, Radii, Shadow);
    void border(Rect, Outline const&, Color);
    void clip(Rect, Radii);
    size_t clip_depth() const { return layers_.size(); }
    void unclip_to(size_t depth);
    /// Adds a node with the current opacity.
    void add(RenderNode);

    /// The texts given to `line` since the last call.
    std::string take_painted_lines() { return std::exchange(painted_lines_, {}); }
    RenderNode finish() const { return render::group(layers_.front().nodes); }

    Ink ink;

private:
    struct Layer {
        Rect clip;
        Radii radii;
        std::vector<RenderNode> nodes;
    };

    void add_as_it_is(RenderNode);
    /// Calls `draw` once for each `key`, around the point 0, 0, and reuses the node at any `origin`.
    void add_drawing(std::string const& key, Point origin, Rect bounds, std::function<void(cairo_t*)> const& draw);
    void dashed_border(Rect, Outline const&, Color);

    Renderer& renderer_;
    std::vector<Layer> layers_{1};
    std::string painted_lines_;
};

} // namespace toolkit
