/*
 * Looks a variable up in the fixed set if there is one, otherwise in the live process environment;
 * `non_empty` builds on that lookup.
 */
#include "system/environment.h"

#include <cstdlib>

std::optional<std::string> Environment::get(char const* name) const
{
    if (!fixed_) {
        auto const* const value = std::getenv(name);
        // Copied at once, because a later change to the environment may invalidate the pointer.
        return value ? std::optional<std::string>(value) : std::nullopt;
    }
    auto const found = fixed_->find(name);
    return found != fixed_->end() ? std::optional(found->second) : std::nullopt;
}

std::optional<std::string> Environment::non_empty(char const* name) const
{
    auto value = get(name);
    return value && !value->empty() ? value : std::nullopt;
}
