#pragma once

#include "ui/products/social/person.h"

// The rows of the lists in the friends-and-whispers panel. The caller adds the id and the listener of each row.

namespace ui::social {

enum class Section : uint8_t { Whispers, Friends };

inline constexpr float section_header_height = 26, whisper_row_height = 44;
inline constexpr PerProduct<float> friend_row_heights{40, 40, 42};

/// `count` may be empty.
toolkit::Element section_header(ProductKind, Section, std::string_view count, bool collapsed);

/// A conversation. While some of it is unread, the row is tinted and shows the last line and a badge.
struct WhisperRow {
    Person peer;
    std::string_view time;
    std::string_view last_line;
    uint64_t unread = 0;

    toolkit::Element render(ProductKind) const;
};

toolkit::Element friend_row(ProductKind, Person const&, bool online);
toolkit::Element no_friends_row(ProductKind);

} // namespace ui::social
