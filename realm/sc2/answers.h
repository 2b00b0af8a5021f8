#pragma once

#include "realm/sc2/depot.h"
#include "realm/sc2/requests.h"
#include "realm/sc2/stage.h"

namespace realm {

/// The first word on a new connection: the account's character.
void offer_character(Visitor&);

/// Does what the service does about a request.
void answer(ChatRequest const&, Visitor&, Stage&, Depot const&);

} // namespace realm
