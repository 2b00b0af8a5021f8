#pragma once

#include "system/result.h"

#include <optional>
#include <string>
#include <vector>

namespace updater {

inline constexpr std::string_view appcast_namespace = "urn:ombrivantel:appcast";
inline constexpr std::string_view update_namespace = "urn:ombrivantel:update";

/// A direct child of an item. All names are local ones.
struct FeedElement {
    enum class Space { Appcast, Update, Other };

    Space space = Space::Other;
    std::string name;
    std::vector<std::pair<std::string, std::string>> attributes;
    std::optional<std::string> text; ///< What it holds before any other node.

    /// The first of that name.
    std::optional<std::string> attribute(std::string_view name) const;
};

using FeedItem = std::vector<FeedElement>;

/// Every "item" of an XML document, wherever it stands. A document type is refused before it can declare anything.
Result<std::vector<FeedItem>> read_feed_items(std::string_view document);

} // namespace updater
