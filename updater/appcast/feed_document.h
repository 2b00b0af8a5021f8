#pragma once

#include "system/result.h"

#include <optional>
#include <string>
#include <vector>

namespace updater {

inline constexpr std::string_view appcast_namespace = "urn:ombrivantel:appcast";
inline constexpr std::string_view update_namespace = "urn:ombrivantel:update";

/// A direct child of an "item" element. Names are without their namespace.
struct FeedElement {
    enum class Space { Appcast, Update, Other };

    Space space = Space::Other;
    std::string name;
    std::vector<std::pair<std::string, std::string>> attributes;
    std::optional<std::string> text; ///< The text before the first child element or comment.

    /// The value of the first attribute with that name.
    std::optional<std::string> attribute(std::string_view name) const;
};

using FeedItem = std::vector<FeedElement>;

/// Returns every "item" element of an XML document, at any depth. Refuses a document type declaration, and so any
/// entity it would define.
Result<std::vector<FeedItem>> read_feed_items(std::string_view document);

} // namespace updater
