#pragma once

#include "system/result.h"

#include <cstdint>
#include <string>
#include <vector>

namespace sc2::chat {

struct CatalogEntry {
    std::uint16_t id = 0;
    std::string text;
};

/// The `<e id="7">text</e>` elements of an XML document, at any depth, in order and trimmed. Elements without a usable
/// id or text are left out. Documents with a document type declaration are refused, which prevents entity attacks.
Result<std::vector<CatalogEntry>> read_catalog_document(std::string_view document);

} // namespace sc2::chat
