#pragma once
#include "core/bgs/json/connection.h"
#include "core/classic/handoff.h"

namespace bgs::json {

/// Requests the address of the game's classic service, and a ticket for it. The connection must be logged on.
CoreResult<classic::ClassicHandoff> request_classic_handoff(JsonRpcConnection&, std::uint64_t account_id,
                                                            std::uint64_t game_account_id,
                                                            std::string_view service_domain);

} // namespace bgs::json
