#pragma once
#include "core/classic/methods.h"
#include "core/games/wc3/channels.h"
#include "core/games/wc3/clan.h"
#include "core/games/wc3/friends.h"
#include "core/games/wc3/whispers.h"

namespace wc3 {

/// All that the service has told since the session began.
struct ChatState {
    /// One that is not known changes nothing, and is no failure.
    CoreResult<> apply_notification(classic::Method, ByteView body);

    JoinedChannels channels;
    Friends friends;
    WhisperPeers whisper_peers;
    Clan clan;

    /// What has happened and has yet to be reported.
    Activities activities;
    /// The newest cookie, until it is stored.
    std::optional<SecretBytes> pending_cookie;
};

} // namespace wc3
