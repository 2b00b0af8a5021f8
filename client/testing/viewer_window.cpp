#include "client/testing/viewer_window.h"

namespace client::viewer_window {

using toolkit::VirtualDisplay;

RunningClient::WindowId find(VirtualDisplay const& display)
{
    auto const viewer = display.window(RunningClient::viewer_title);
    VirtualDisplay::wait_for("the viewer's panes", [&] { return display.pixel(viewer, field_splitter) == splitter; });
    return viewer;
}

void select_sent_line(VirtualDisplay const& display, std::string_view line)
{
    constexpr toolkit::Point record_search{150, 110}, field_search{1100, 110};
    auto const viewer = find(display);
    display.click(viewer, record_search);
    display.type("sendmessage");
    // A slow viewer lags behind the keys, so the time between two attempts doubles.
    Duration patience = 500ms;
    VirtualDisplay::wait_for("only the line's body among the bits", [&] {
        display.click(viewer, record_search);
        display.key("Home");
        display.click(viewer, field_search);
        display.key("ctrl+a");
        display.type(line);
        display.key("End");
        for (auto const next = real_clock().now() + (patience *= 2); real_clock().now() < next;)
            if (display.pixel(viewer, on_bit(40)) == selected_bit && display.pixel(viewer, on_bit(2)) != selected_bit)
                return true;
        return false;
    });
}

} // namespace client::viewer_window
