/*
 * Names that differ only in case, such as "Ann" and "ANN", get the same id.
 */
#include "core/games/scr/records.h"

#include "system/fnv.h"
#include "system/unicode.h"

namespace scr {

std::uint32_t scr_member_id(std::string_view name)
{
    return fnv1a(unicode::to_lower(name));
}

} // namespace scr
