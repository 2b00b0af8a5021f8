#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ui {

struct ImageLinkSplit {
    std::string remaining_text; ///< the message without the links, with single spaces
    std::vector<std::string> image_links;
};

/// Separates picture links from the rest of a message: links to picture files, and links whose host name ends with one
/// of `picture_hosts`. An empty name matches no host.
ImageLinkSplit extract_image_links(std::string_view message, std::span<std::string const> picture_hosts = {});

} // namespace ui
