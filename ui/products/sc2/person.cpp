/*
 * Builds the clan prefix and strips it from names; a name that lacks the prefix is returned whole.
 */
#include "ui/products/sc2/person.h"

namespace ui::sc2 {

std::string clan_prefix(std::string const& tag)
{
    return "<" + tag + "> ";
}

// The view points into `person.name` and must not outlive it.
std::string_view bare_name(Sc2RosterEntry const& person)
{
    std::string_view name = person.name;
    if (person.clan_tag)
        if (auto const prefix = clan_prefix(*person.clan_tag); name.starts_with(prefix))
            name.remove_prefix(prefix.size());
    return name;
}

} // namespace ui::sc2
