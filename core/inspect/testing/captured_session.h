#pragma once
#include "core/capture/captured.h"

#include <string>
#include <vector>

namespace inspect {

struct CapturedSession {
    std::vector<CapturedRecord> records;
    /// The credential that the client has stored.
    std::string credential;
};

/// Runs a StarCraft II session against a realm in this process: sign-in on the web, the depot, joins, chat, a whisper,
/// a party, groups. Clears `capture_store()` first.
CapturedSession capture_a_session();

} // namespace inspect
