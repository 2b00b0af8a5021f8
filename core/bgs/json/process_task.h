#pragma once
#include "core/bgs/json/connection.h"
#include "core/classic/handoff.h"

namespace bgs::json {

/// Asks, on a connection that is logged on, where the game's classic service is and for a ticket to it.
CoreResult<classic::ClassicHandoff> request_classic_handoff(JsonRpcConnection&, std::uint64_t account_id,
                                                            std::uint64_t game_account_id,
                                                            std::string_view service_domain);

} // namespace bgs::json
