#pragma once

#include "realm/sc2/depot.h"
#include "realm/sc2/requests.h"
#include "realm/sc2/stage.h"

namespace realm {

/// Sends the account's character, the first record on a new connection.
void offer_character(Visitor&);

/// Handles a request as the service would.
void answer(ChatRequest const&, Visitor&, Stage&, Depot const&);

} // namespace realm
