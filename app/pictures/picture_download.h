#pragma once

#include "picture_decoder/reel.h"
#include "system/http/client.h"

namespace app {

/// Fetches and decodes the picture behind a link that anybody may have sent: from public addresses only, and within
/// bounds on bytes, memory and time. Blocks.
Result<picture_decoder::Reel> download_picture(http::Client const&, std::string const& link, picture_decoder::Extent,
                                               std::stop_token);

} // namespace app
