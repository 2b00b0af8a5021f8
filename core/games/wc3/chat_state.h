#pragma once
#include "core/classic/methods.h"
#include "core/games/wc3/channels.h"
#include "core/games/wc3/clan.h"
#include "core/games/wc3/friends.h"
#include "core/games/wc3/whispers.h"

namespace wc3 {

/// The chat state, built from the service's notifications.
struct ChatState {
    /// An unknown notification is ignored, without an error.
    CoreResult<> apply_notification(classic::Method, ByteView body);

    JoinedChannels channels;
    Friends friends;
    WhisperPeers whisper_peers;
    Clan clan;

    /// Events that the session has yet to report.
    Activities activities;
    /// The newest cookie, until it is stored.
    std::optional<SecretBytes> pending_cookie;
};

} // namespace wc3
