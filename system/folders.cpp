/*
 * Derives the program's paths from environment variables, trying candidates in a fixed order with
 * `HOME` last, and from the running executable. Browsing data and the runtime fallback build on
 * `user_data`, so a change there moves them too.
 */
#include "system/folders.h"

namespace folders {

std::optional<Path> user_data(Environment const& environment)
{
    constexpr auto ours = "Ombrivantel";
    for (auto const* const name : {"APPDATA", "XDG_DATA_HOME"})
        if (auto const folder = environment.non_empty(name))
            return Path(*folder) / ours;
    if (auto const home = environment.non_empty("HOME"))
        return Path(*home) / ".local" / "share" / ours;
    return std::nullopt;
}

std::optional<Path> user_runtime(Environment const& environment)
{
    // This folder is returned as it is, without a subfolder for the program, whereas the fallback
    // ends in one.
    if (auto const folder = environment.non_empty("XDG_RUNTIME_DIR"))
        return *folder;
    return user_data(environment);
}

std::optional<Path> browsing_data(Environment const& environment)
{
    auto const folder = user_data(environment);
    return folder ? std::optional(*folder / "ombrivantel-battle-net") : std::nullopt;
}

std::optional<Path> user_cache(Environment const& environment)
{
    // A relative path is passed over like an empty value, and the next candidate is tried.
    for (auto const* const name : {"LOCALAPPDATA", "XDG_CACHE_HOME"})
        if (auto const folder = environment.non_empty(name); folder && Path(*folder).is_absolute())
            return *folder;
    if (auto const home = environment.non_empty("HOME"))
        return Path(*home) / ".cache";
    return std::nullopt;
}

Path executable()
{
    // On failure the path is empty, which makes `resources` the relative path "resources".
    std::error_code ignored;
    return std::filesystem::read_symlink("/proc/self/exe", ignored);
}

Path resources()
{
    return executable().parent_path() / "resources";
}

} // namespace folders
