#include "updater/relative_path.h"

#include "system/strings.h"

namespace updater {
namespace {

bool starts_with_drive(std::string_view path)
{
    return path.size() >= 2 && path[1] == ':' && strings::ascii_lower(path[0]) >= 'a' &&
           strings::ascii_lower(path[0]) <= 'z';
}

} // namespace

std::optional<std::vector<std::string_view>> relative_components(std::string_view path)
{
    if (path.find('\0') != path.npos || path.starts_with('/') || path.starts_with('\\') || starts_with_drive(path))
        return std::nullopt;
    std::vector<std::string_view> components;
    while (!path.empty()) {
        auto const piece = path.substr(0, path.find_first_of("/\\"));
        if (!piece.empty() && piece != ".")
            components.push_back(piece);
        path.remove_prefix(std::min(path.size(), piece.size() + 1));
    }
    return components;
}

} // namespace updater
