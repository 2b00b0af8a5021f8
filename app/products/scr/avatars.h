#pragma once

#include "core/games/scr/records.h"
#include "toolkit/image.h"

#include <map>

namespace app {

struct OmbrivantelView;

/// A web address or the path of an asset. Empty for the default avatar.
using ScrAvatar = std::optional<std::string>;

/// The avatars that come with the client.
class AvatarFolder {
public:
    /// Reads the names of the folder's files.
    AvatarFolder();

    /// Returns a member's avatar. Its name comes from another user, so it is only looked up in `paths_`, and never used
    /// as a path.
    ScrAvatar avatar_image_path(scr::ScrMember const&) const;

private:
    std::map<std::string, std::string> paths_; ///< By file name, without the extension.
};

/// The image to draw in this frame: the default avatar until the picture from a web address has been fetched.
toolkit::Image avatar_image(OmbrivantelView const&, ScrAvatar const&);

} // namespace app
