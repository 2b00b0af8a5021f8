/*
 * Creates, names and removes the updater's folders, and decides by path names alone whether a
 * folder may be removed.
 */
#include "updater/working_folders.h"

#include "system/bytes.h"
#include "system/random.h"
#include "system/strings.h"
#include "system/unicode.h"

#include <algorithm>

namespace updater {
namespace {

bool is_harmless(char32_t c)
{
    // "_" is absent because its replacement is "_" as well.
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '.';
}

bool lies_below(Path const& folder, Path const& top)
{
    // Compares whole components, so "cache2" doesn't lie below "cache". An empty component, as
    // after the slash in "cache/", or a ".." in the rest rules the folder out.
    auto const [rest_of_top, rest] = std::mismatch(top.begin(), top.end(), folder.begin(), folder.end());
    auto const leads_down = [](Path const& name) { return !name.empty() && name != "." && name != ".."; };
    return !top.empty() && rest_of_top == top.end() && rest != folder.end() &&
           std::all_of(rest, folder.end(), leads_down);
}

} // namespace

UpdateResult<> make_folder(Path const& folder)
{
    std::error_code error;
    create_directories(folder, error);
    return at(folder, error);
}

UpdateResult<std::string> file_name_for(std::string_view version)
{
    std::string name;
    for (auto const character : unicode::characters(version))
        name += is_harmless(character) ? static_cast<char>(character) : '_';
    // Also true for an empty name, so an empty version is refused too.
    if (name.find_first_not_of('.') == name.npos)
        return refuse(UpdateError::InvalidFeed, "version " + strings::quoted(version) + " cannot name a folder");
    return name;
}

std::string random_hex_id()
{
    return to_hex(secure_random().bytes<12>());
}

void remove_staging_folder(Path const& folder, Path const& cache_directory)
{
    std::error_code ignored;
    if (lies_below(folder, cache_directory))
        remove_all(folder, ignored);
}

} // namespace updater
