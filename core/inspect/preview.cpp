/*
 * Shortens bytes for display: readable text is cut after a number of characters, other data is
 * reduced to its size and leading bytes in hex.
 */
#include "core/inspect/preview.h"

#include "system/unicode.h"

#include <fmt/core.h>

#include <algorithm>

namespace inspect {
namespace {

constexpr std::size_t most_characters = 160;
constexpr std::size_t most_bytes = 32;

bool is_readable(std::string_view text)
{
    // Control characters that are usual in text don't make it binary; one of the others does.
    constexpr std::u32string_view harmless = U"\t\n\f\r";
    for (std::size_t offset = 0; offset < text.size();) {
        auto const character = unicode::next_character(text, offset);
        if (unicode::is_control(character) && harmless.find(character) == harmless.npos)
            return false;
    }
    // The loop looks only for control characters, so malformed UTF-8 has to be rejected here.
    return unicode::is_valid(text);
}

} // namespace

std::string byte_preview(ByteView bytes)
{
    // `shown` counts bytes even where the limit counts characters, so it can be compared with the
    // size.
    auto const ellipsis_after = [&](std::size_t shown) { return shown < bytes.size() ? "…" : ""; };
    if (is_readable(as_text(bytes))) {
        auto const shown = unicode::first_characters(as_text(bytes), most_characters);
        return std::string(shown) + ellipsis_after(shown.size());
    }
    auto const shown = bytes.first(std::min(bytes.size(), most_bytes));
    return fmt::format("{} bytes · {}{}", bytes.size(), to_hex(shown), ellipsis_after(shown.size()));
}

} // namespace inspect
