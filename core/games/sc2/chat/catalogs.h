#pragma once

#include "core/error.h"
#include "core/games/sc2/chat/events.h"
#include "core/games/sc2/native/records/error_codes.h"

namespace sc2::chat {

/// The service's wording of its error codes. Where a code occurs twice, the later text counts.
CoreResult<ErrorCatalog::Texts> read_error_catalog(std::string_view document);

/// The public channels. Where an id occurs twice, the earlier name counts.
CoreResult<PublicChannelCatalog> read_public_channel_catalog(std::string_view document);

/// The id of the channel called "General", which the catalog must have.
CoreResult<std::uint16_t> general_channel_id(PublicChannelCatalog const&);

} // namespace sc2::chat
