#pragma once

#include "toolkit/image.h"
#include "toolkit/internal/drawing/render_nodes.h"
#include "toolkit/internal/scene/frame_cache.h"

namespace toolkit {

class ShapedText;

/// Turns the placed tree of one window into render nodes, and keeps what is costly to make for the next frame. GSK
/// compares each tree with the last and draws only the difference.
class Renderer {
public:
    Renderer();

    void paint(Node& root);
    /// The last frame; none if it is empty.
    GskRenderNode* frame() const { return frame_.get(); }
    /// Draws a part of the last frame over black, without a display.
    Pixels rasterize(Rect) const;

    static constexpr unsigned spare_frames = 2;
    /// Texts come back: a list is scrolled to and fro, or a pane shows a few kinds of thing in turn.
    static constexpr unsigned spare_frames_of_texts = 16;

    FrameCache<std::string, std::shared_ptr<ShapedText>> texts{spare_frames_of_texts};
    FrameCache<std::string, render::Movable> drawings{spare_frames}; ///< scaled pictures and paths
    float scale = 1;                                                 ///< the screen's pixels to one of ours

private:
    RenderNode frame_;
};

} // namespace toolkit
