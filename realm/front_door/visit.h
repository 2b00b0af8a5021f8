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

/// The logon error for a ticket that the sign-in page didn't issue.
constexpr std::uint32_t bad_ticket_error = 3;

/// Callbacks that admit an account to a game's service. They return what the client needs to connect to it.
struct HandOff {
    struct ToClassic {
        std::string address;
        SecretBytes ticket;
    };

    std::function<bgs::NativeHandoff(Account const&)> native;
    std::function<ToClassic(ProductKind, ClassicAdmission)> classic;
};

/// What the front door needs to serve a client.
struct VisitSetting {
    Notary notary;
    std::string sign_in_url;
    HandOff hand_off;
    FrontDoorScript script;
};

/// Accepts a client's upgrade to binary RPC and serves it until the connection ends; returns the reason.
CoreError serve_visit(net::Stream&, http::Incoming const& upgrade, VisitSetting const&);

} // namespace realm
