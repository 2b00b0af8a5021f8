#include "toolkit/internal/drawing/assets.h"

#include "toolkit/internal/drawing/picture.h"
#include "toolkit/task.h"

#include <map>

namespace toolkit {
namespace {

/// Smaller ones stay, so that an icon never has to be waited for twice.
constexpr float large_pixel_count = 1024 * 1024;
/// Long enough for going to and fro between two backgrounds.
constexpr Duration kept_unused_for = 10s;

struct Asset {
    std::shared_ptr<Picture> picture;
    std::optional<Task> dropping;

    bool is_dispensable() const { return picture.use_count() == 1 && picture->pixel_count() >= large_pixel_count; }
};

auto& assets()
{
    static auto* const by_path = new std::map<std::string, Asset, std::less<>>;
    return *by_path;
}

} // namespace

Image asset(std::string_view path)
{
    if (auto const known = assets().find(path); known != assets().end()) {
        known->second.dropping.reset();
        return {known->second.picture};
    }
    auto const decode = [file = std::string(path)]() -> Result<Pixels> { return decode_pixels(TRY(read_asset(file))); };
    auto const picture = std::make_shared<Picture>(std::string(path), decode);
    assets().emplace(path, Asset{picture});
    return {picture};
}

void release_unused_assets()
{
    for (auto& [path, entry] : assets())
        if (!entry.dropping && entry.is_dispensable())
            entry.dropping = after(kept_unused_for, [path = path] { assets().erase(path); });
}

} // namespace toolkit
