#include "ui/patterns/people.h"

#include "system/unicode.h"

namespace ui {

std::string filter_query(std::string_view typed)
{
    return unicode::to_lower(unicode::trim(typed));
}

bool matches_filter(std::string_view name, std::string_view query)
{
    return query.empty() || unicode::to_lower(name).find(query) != std::string::npos;
}

std::strong_ordering compare_people(bool a_flag, std::string_view a_name, bool b_flag, std::string_view b_name)
{
    if (a_flag != b_flag)
        return a_flag <=> b_flag;
    if (auto const order = unicode::to_lower(a_name) <=> unicode::to_lower(b_name); order != 0)
        return order;
    return a_name <=> b_name;
}

} // namespace ui
