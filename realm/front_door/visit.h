#pragma once
#include "core/bgs/native_handoff.h"
#include "realm/front_door/notary.h"
#include "realm/front_door/script.h"
#include "system/net/stream.h"

#include <functional>

namespace realm {

constexpr std::string_view rpc_sub_protocol = "rpc.v1.realm.localhost";

/// Lets an account into the native service.
using HandOff = std::function<bgs::NativeHandoff(Account const&)>;

/// What the front door has at hand for one client.
struct VisitSetting {
    Notary notary;
    std::string sign_in_url;
    HandOff hand_off;
    FrontDoorScript script;
};

/// Serves one client of the front door, from the upgrade until it leaves; returns why that ended.
CoreError serve_visit(net::Stream&, VisitSetting const&);

} // namespace realm
