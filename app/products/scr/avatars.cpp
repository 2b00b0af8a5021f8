/*
 * Turns the avatar text that a member reports into something to draw. The constructor indexes the
 * bundled files once, `avatar_image_path` maps a name to one of those paths or passes a web
 * address on, and `avatar_image` resolves the result again for each frame.
 */
#include "app/products/scr/avatars.h"

#include "app/state/client_view.h"
#include "core/games/scr/attributes.h"
#include "toolkit/asset_names.h"

#include <fmt/core.h>

namespace app {
namespace {

constexpr std::string_view folder = "images/products/scr/avatars";
constexpr std::string_view default_avatar = "images/products/scr/avatars/avatar_default_scrlogo.png";

bool is_address(std::string_view avatar)
{
    return avatar.starts_with("http://") || avatar.starts_with("https://");
}

} // namespace

AvatarFolder::AvatarFolder()
{
    // `emplace` keeps the first of two files with the same stem.
    for (Path const file : toolkit::asset_names(folder))
        if (file.extension() == ".png" || file.extension() == ".jpg")
            paths_.emplace(file.stem(), fmt::format("{}/{}", folder, file.string()));
}

ScrAvatar AvatarFolder::avatar_image_path(scr::ScrMember const& member) const
{
    auto chosen = scr::attributes::avatar_text(member);
    if (!chosen || is_address(*chosen))
        return chosen;
    auto const found = paths_.find(*chosen);
    return found != paths_.end() ? ScrAvatar(found->second) : std::nullopt;
}

toolkit::Image avatar_image(OmbrivantelView const& view, ScrAvatar const& avatar)
{
    constexpr toolkit::Size largest_avatar{128, 128};
    if (avatar && !is_address(*avatar))
        return toolkit::asset(*avatar);
    // Only an empty avatar or a web address gets here. Both end at the default image while there
    // is no picture.
    if (auto fetched = avatar ? view.pictures->show_still(*avatar, largest_avatar) : toolkit::Image())
        return fetched;
    return toolkit::asset(default_avatar);
}

} // namespace app
