#include "core/classic/text.h"

#include "core/safe_text.h"
#include "system/unicode.h"

#include <algorithm>

namespace classic {

bool is_sendable(std::string_view text)
{
    return text.size() <= longest_text && unicode::is_valid(text) && !unicode::trim(text).empty() &&
           std::ranges::none_of(unicode::characters(text), unicode::is_control);
}

} // namespace classic
