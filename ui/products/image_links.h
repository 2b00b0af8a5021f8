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

/// Takes the links to pictures out of a message: those to a picture file, and all whose host name ends with one of
/// `picture_hosts`. An empty name matches no host.
ImageLinkSplit extract_image_links(std::string_view message, std::span<std::string const> picture_hosts = {});

} // namespace ui
