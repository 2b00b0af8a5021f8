#pragma once
#include "core/error.h"
#include "core/games/wc3/records.h"
#include "system/bytes.h"

// How the service describes the people in a channel.

namespace wc3 {

CoreResult<Wc3ToonIdentity> read_toon_identity(ByteView);
CoreResult<Wc3ChannelMember> read_channel_member(ByteView);

/// Under which number a notification carries its member is not known, so it is found by its shape.
CoreResult<std::optional<Wc3ChannelMember>> find_channel_member(ByteView notification);
/// Of one who leaves, the service may send no more than the name.
CoreResult<std::optional<std::string>> find_member_name(ByteView notification);

CoreResult<Wc3ToonIdentity> read_presence_subject(ByteView presence);
/// Changes what the message speaks of. What comes before a failure stays changed.
CoreResult<> apply_member_presence(Wc3ChannelMember&, ByteView presence);

} // namespace wc3
