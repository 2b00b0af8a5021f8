#pragma once
#include <string_view>

/// Returns "Mira" for "Mira#1234", and any other text unchanged.
constexpr std::string_view strip_discriminator(std::string_view name)
{
    auto const mark = name.find_last_not_of("0123456789");
    bool const has_discriminator = mark != name.npos && mark > 0 && mark + 1 < name.size() && name[mark] == '#';
    return has_discriminator ? name.substr(0, mark) : name;
}
