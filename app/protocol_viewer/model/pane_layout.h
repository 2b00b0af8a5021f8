#pragma once

#include "toolkit/geometry.h"

#include <optional>

namespace app::protocol_viewer {

enum class Pane { Records, Fields };
enum class SplitterKind { Records, Fields, Bitstream };

/// The height of the title bar and of the band below it.
inline constexpr float top_strip_height = 40;
inline constexpr float splitter_thickness = 7;
inline constexpr float least_payload_height = 128;

/// How the window is divided: the records on the left, the fields on the right, bits above bytes between them.
class PaneLayout {
public:
    static constexpr toolkit::Size first_window{1360, 820}, least_window{1020, 620};

    // The side panes shrink with the window, and regain their widths when the window grows.
    float record_pane_width() const { return fitted(wanted_).records; }
    float field_pane_width() const { return fitted(wanted_).fields; }
    float middle_width() const;
    /// Fits all rows of bits, within limits, until the user drags the splitter.
    float bitstream_height(float rows_height) const;
    std::optional<Pane> pane_at(toolkit::Point) const;

    bool dragging() const { return drag_.has_value(); }
    /// `size` is the current size of the splitter's pane.
    void begin_drag(SplitterKind, toolkit::Point, float size);
    void drag_to(toolkit::Point);
    void end_drag() { drag_.reset(); }
    void reset(SplitterKind);

    toolkit::Size window = first_window;

private:
    struct Widths {
        float records = 300, fields = 500;
    };

    struct Drag {
        SplitterKind kind;
        toolkit::Point from;
        float size;
    };

    Widths fitted(Widths) const;

    Widths wanted_;
    std::optional<float> bitstream_height_;
    std::optional<Drag> drag_;
};

} // namespace app::protocol_viewer
