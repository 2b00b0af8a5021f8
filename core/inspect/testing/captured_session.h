#pragma once
#include "core/capture/captured.h"

#include <string>
#include <vector>

namespace inspect {

struct CapturedSession {
    std::vector<CapturedRecord> records;
    /// What the client keeps for its next sign-in.
    std::string credential;
};

/// Plays a StarCraft II session against a realm in this process: sign-in on the web, the depot, joins, chat, a whisper,
/// a party, groups. It empties the process's store first.
CapturedSession capture_a_session();

} // namespace inspect
