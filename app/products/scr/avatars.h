#pragma once

#include "core/games/scr/records.h"
#include "toolkit/image.h"

#include <map>

namespace app {

struct OmbrivantelView;

/// A web address or the path of an asset. None stands for the default.
using ScrAvatar = std::optional<std::string>;

/// The avatars that come with the client.
class AvatarFolder {
public:
    /// Lists the folder, once.
    AvatarFolder();

    /// A member chooses the name, so it is only ever looked up in that list, and never made into a path.
    ScrAvatar avatar_image_path(scr::ScrMember const&) const;

private:
    std::map<std::string, std::string> paths_; ///< By the file's name without its ending.
};

/// What to draw in this frame: the default until an address has led to a picture.
toolkit::Image avatar_image(OmbrivantelView const&, ScrAvatar const&);

} // namespace app
