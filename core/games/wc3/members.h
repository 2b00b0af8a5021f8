#pragma once
#include "core/error.h"
#include "core/games/wc3/records.h"
#include "system/bytes.h"

// Parsers for the service's descriptions of channel members.

namespace wc3 {

CoreResult<Wc3ToonIdentity> read_toon_identity(ByteView);
CoreResult<Wc3ChannelMember> read_channel_member(ByteView);

/// The number of the field that holds the member is not known, so the member is found by its structure.
CoreResult<std::optional<Wc3ChannelMember>> find_channel_member(ByteView notification);
/// When a member leaves, the service may send only the name.
CoreResult<std::optional<std::string>> find_member_name(ByteView notification);

CoreResult<Wc3ToonIdentity> read_presence_subject(ByteView presence);
/// Updates what the message contains. After a failure, fields that were read before it stay updated.
CoreResult<> apply_member_presence(Wc3ChannelMember&, ByteView presence);

} // namespace wc3
