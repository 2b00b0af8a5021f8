#pragma once
#include "realm/front_door/visit.h"

namespace realm {

/// Accepts a client's upgrade to JSON-RPC and serves it until the connection ends; returns the reason. Both versions
/// of the protocol get the same answers. The title id in the logon request identifies the game.
CoreError serve_json_visit(net::Stream&, http::Incoming const& upgrade, std::string_view sub_protocol,
                           VisitSetting const&);

} // namespace realm
