#pragma once

#include "toolkit/image.h"
#include "toolkit/internal/drawing/render_nodes.h"
#include "toolkit/internal/scene/frame_cache.h"

namespace toolkit {

class ShapedText;

/// Turns the placed tree of one window into render nodes, and caches what is costly to make. GSK compares each frame
/// with the last and draws only the difference.
class Renderer {
public:
    Renderer();

    void paint(Node& root);
    /// The last frame; null if it is empty.
    GskRenderNode* frame() const { return frame_.get(); }
    /// Draws a part of the last frame over black, without a display.
    Pixels rasterize(Rect) const;

    static constexpr unsigned spare_frames = 2;
    /// Texts are cached for longer, because they are often shown again soon, as when a list is scrolled back and forth.
    static constexpr unsigned spare_frames_of_texts = 16;

    FrameCache<std::string, std::shared_ptr<ShapedText>> texts{spare_frames_of_texts};
    FrameCache<std::string, render::Movable> drawings{spare_frames}; ///< scaled pictures and paths
    float scale = 1;                                                 ///< screen pixels per logical pixel

private:
    RenderNode frame_;
};

} // namespace toolkit
