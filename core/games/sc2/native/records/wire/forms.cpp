/*
 * Checks texts in two steps: the first needs only a byte count, the second the text itself.
 */
#include "core/games/sc2/native/records/wire/forms.h"

#include "system/unicode.h"

namespace sc2::layout {

CoreResult<void> TextForm::check_length(std::size_t bytes) const
{
    if (bytes > max_bytes())
        return fail(CoreError::Native, "generated native string is too long");
    return {};
}

CoreResult<void> TextForm::check_content(std::string_view text) const
{
    if (!unicode::is_valid(text))
        return fail(CoreError::Native, "generated native string is not UTF-8");
    // A character has at least one byte, so shorter texts needn't be counted. With a limit of 25,
    // a text of 26 bytes can still pass, for example as 13 two-byte characters.
    if (text.size() > max_characters && unicode::character_count(text) > max_characters)
        return fail(CoreError::Native, "generated native string has too many characters");
    return {};
}

} // namespace sc2::layout
