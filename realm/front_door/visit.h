#pragma once
#include "core/bgs/native_handoff.h"
#include "realm/admissions.h"
#include "realm/front_door/notary.h"
#include "realm/front_door/script.h"
#include "system/http/server.h"

#include <functional>

namespace realm {

constexpr std::string_view rpc_sub_protocol = "rpc.v1.realm.localhost";
constexpr std::string_view aurora_sub_protocol = "jsonrpc.aurora.v1.30.realm.localhost";
constexpr std::string_view json_rpc_sub_protocol = "jsonrpc.v3.19.realm.localhost";

/// The outcome of a sign-in with a ticket that the sign-in page has not issued.
constexpr std::uint32_t bad_ticket_error = 3;

/// Lets an account into a game's service.
struct HandOff {
    struct ToClassic {
        std::string address;
        SecretBytes ticket;
    };

    std::function<bgs::NativeHandoff(Account const&)> native;
    std::function<ToClassic(ProductKind, ClassicAdmission)> classic;
};

/// What the front door has at hand for one client.
struct VisitSetting {
    Notary notary;
    std::string sign_in_url;
    HandOff hand_off;
    FrontDoorScript script;
};

/// Serves one client of the binary RPC, from the answer to its upgrade until it leaves; returns why that ended.
CoreError serve_visit(net::Stream&, http::Incoming const& upgrade, VisitSetting const&);

} // namespace realm
