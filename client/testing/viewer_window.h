#pragma once

#include "client/testing/running_client.h"

/// The protocol viewer at its initial size.
namespace client::viewer_window {

constexpr toolkit::Point field_splitter{856, 400};
constexpr toolkit::Color splitter = toolkit::rgb(0x07131d);
constexpr toolkit::Color selected_bit = toolkit::rgb(0x145b80);

/// A position just above the digit of a bit in the first row.
constexpr toolkit::Point on_bit(int bit)
{
    return {362 + 8 * static_cast<float>(bit), 117};
}

/// Waits until a viewer shows its panes, and gives it the focus.
RunningClient::WindowId find(toolkit::VirtualDisplay const&);

/// Searches for the only line that was sent in StarCraft II, and waits until the bits of its text are highlighted.
void select_sent_line(toolkit::VirtualDisplay const&, std::string_view line);

} // namespace client::viewer_window
