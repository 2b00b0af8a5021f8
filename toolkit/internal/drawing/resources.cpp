/*
 * Finds, lists and reads the files below one resources folder, which can be replaced while the
 * program runs. Listing and reading both ask `asset_path` first, which resolves the folder and the
 * wanted path to their real places before it compares them.
 */
#include "toolkit/internal/drawing/resources.h"

#include "system/files.h"
#include "system/folders.h"
#include "toolkit/asset_names.h"
#include "toolkit/image.h"

#include <algorithm>
#include <mutex>

namespace toolkit {
namespace {

std::mutex folder_mutex;
std::optional<Path> chosen_folder;

Path resources_folder()
{
    std::lock_guard const lock(folder_mutex);
    return chosen_folder ? *chosen_folder : folders::resources();
}

Result<Path> real_path(Path const& path)
{
    std::error_code error;
    Path real = std::filesystem::canonical(path, error);
    if (error)
        return fail(os_error(error.value()).within(path.string()));
    return real;
}

} // namespace

void set_resources_folder(std::string path)
{
    std::lock_guard const lock(folder_mutex);
    chosen_folder = std::move(path);
}

Result<Path> asset_path(std::string_view relative)
{
    Path const folder = TRY(real_path(resources_folder()));
    Path path = TRY(real_path(folder / relative));
    // The paths are compared by whole components, so with the folder `/a/res` the path `/a/res2/x`
    // is refused.
    if (std::ranges::mismatch(folder, path).in1 != folder.end())
        return fail(std::string(relative) + " lies outside the resources folder");
    return path;
}

std::vector<std::string> asset_names(std::string_view folder)
{
    std::vector<std::string> names;
    auto const path = asset_path(folder);
    if (!path)
        return names;
    std::error_code error;
    // A folder that can't be opened gives the end iterator at once, and so an empty list.
    for (std::filesystem::directory_iterator file(*path, error), end; file != end; file.increment(error))
        names.push_back(file->path().filename());
    std::ranges::sort(names);
    return names;
}

Result<Bytes> read_asset(std::string_view path)
{
    return files::read(TRY(asset_path(path)));
}

} // namespace toolkit
