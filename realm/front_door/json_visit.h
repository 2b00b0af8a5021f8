#pragma once
#include "realm/front_door/visit.h"

namespace realm {

/// Serves one client of the JSON-RPC, from the answer to its upgrade until it leaves; returns why that ended. Both
/// versions get the same answers, and the logon's title id says which game it is.
CoreError serve_json_visit(net::Stream&, http::Incoming const& upgrade, std::string_view sub_protocol,
                           VisitSetting const&);

} // namespace realm
