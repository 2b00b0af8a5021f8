#pragma once

#include "system/http/client.h"
#include "toolkit/picture_frames.h"

namespace app {

/// Fetches and decodes the picture behind a link that anybody may have sent: from public addresses only, and within
/// bounds on bytes, pixels and time. The frames are no larger than a conversation shows them; an animation that is too
/// long is cut short. Blocks.
Result<std::vector<toolkit::PictureFrame>> download_picture(http::Client const&, std::string const& link,
                                                            std::stop_token);

} // namespace app
