/*
 * Counts open brackets in a single loop, without recursion, so even extremely deep input can't
 * exhaust the stack here.
 */
#include "system/json_depth.h"

bool is_nested_too_deeply(std::string_view json)
{
    int levels = 0;
    bool in_string = false;
    // Stops once level 129 opens. Within a string, a backslash skips the next character, so an
    // escaped quote doesn't end the string.
    for (std::size_t i = 0; i < json.size() && levels <= most_json_levels; ++i) {
        if (json[i] == '"')
            in_string = !in_string;
        else if (in_string)
            i += json[i] == '\\';
        else if (json[i] == '[' || json[i] == '{')
            ++levels;
        else if ((json[i] == ']' || json[i] == '}') && levels > 0)
            --levels;
    }
    return levels > most_json_levels;
}
