/*
 * Lowers both the query and the name, so that matching is a plain substring search.
 */
#include "ui/patterns/people.h"

#include "system/unicode.h"

namespace ui {

std::string filter_query(std::string_view typed)
{
    return unicode::to_lower(unicode::trim(typed));
}

bool matches_filter(std::string_view name, std::string_view query)
{
    // An empty query would be found in any name anyway; testing it first spares the lowering.
    return query.empty() || unicode::to_lower(name).find(query) != std::string::npos;
}

} // namespace ui
