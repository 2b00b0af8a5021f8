/*
 * Works out pane sizes from the window and from what the user asked for. The wanted widths are
 * kept apart from the fitted ones, which are computed at each call, so a window that shrinks and
 * grows again gives the panes their widths back. A drag stores what fitted() allows.
 */
#include "app/protocol_viewer/model/pane_layout.h"

namespace app::protocol_viewer {
namespace {

struct Limits {
    float least, most;

    float operator()(float size) const { return std::clamp(size, least, most); }
};

constexpr Limits record_pane{270, 480};
constexpr Limits field_pane{340, 760};
constexpr Limits automatic_bitstream{118, 460};
constexpr float least_middle_width = 360;
constexpr float pane_header_height = 48;

Limits dragged_bitstream(toolkit::Size window)
{
    // The floor of 160 keeps `most` above `least` in a low window, as std::clamp() requires.
    return {automatic_bitstream.least, std::max(window.h - 260, 160.f)};
}

} // namespace

PaneLayout::Widths PaneLayout::fitted(Widths widths) const
{
    float const room = window.w - least_middle_width - 2 * splitter_thickness;
    // The fields give way first, then the records, each down to its least width. In a window 1020
    // wide the room is 646, so wanted widths of 480 and 500 become 306 and 340.
    float const fields = std::max(std::min(widths.fields, room - widths.records), field_pane.least);
    return {std::max(std::min(widths.records, room - fields), record_pane.least), fields};
}

float PaneLayout::middle_width() const
{
    return window.w - record_pane_width() - field_pane_width() - 2 * splitter_thickness;
}

float PaneLayout::bitstream_height(float rows_height) const
{
    float const room = window.h - top_strip_height - pane_header_height - splitter_thickness - least_payload_height;
    // A dragged height is cut only in the result, and comes back in a higher window.
    return std::min(bitstream_height_.value_or(automatic_bitstream(rows_height)), room);
}

std::optional<Pane> PaneLayout::pane_at(toolkit::Point point) const
{
    if (point.y < top_strip_height)
        return std::nullopt;
    if (point.x < record_pane_width())
        return Pane::Records;
    if (point.x >= window.w - field_pane_width())
        return Pane::Fields;
    return std::nullopt;
}

void PaneLayout::begin_drag(SplitterKind kind, toolkit::Point from, float size)
{
    drag_ = {kind, from, size};
}

void PaneLayout::drag_to(toolkit::Point point)
{
    // Needs begin_drag() first, as value() throws otherwise. Measuring from the start of the drag
    // lets the splitter meet the pointer again after a limit has held it back.
    auto const [kind, from, size] = drag_.value();
    if (kind == SplitterKind::Records)
        wanted_ = fitted({record_pane(size + point.x - from.x), wanted_.fields});
    else if (kind == SplitterKind::Fields)
        wanted_ = fitted({wanted_.records, field_pane(size + from.x - point.x)});
    else
        bitstream_height_ = dragged_bitstream(window)(size + point.y - from.y);
}

void PaneLayout::reset(SplitterKind kind)
{
    if (kind == SplitterKind::Records)
        wanted_.records = Widths().records;
    else if (kind == SplitterKind::Fields)
        wanted_.fields = Widths().fields;
    else
        bitstream_height_.reset();
}

} // namespace app::protocol_viewer
