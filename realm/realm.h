#pragma once
#include "realm/admissions.h"
#include "realm/classic/edge.h"
#include "realm/front_door/front_door.h"
#include "realm/live/live_service.h"
#include "realm/native/gate.h"
#include "realm/premises.h"
#include "realm/releases/releases.h"
#include "realm/sc2/world.h"
#include "realm/scr/world.h"
#include "realm/wc3/world.h"

namespace realm {

/// A local server with every service that the client uses. A client only needs the realm's service profile. The
/// destructor cuts every connection.
class Realm {
public:
    /// After a restart in the same folder, the realm has the same addresses and accepts the credentials that it issued
    /// before.
    static Result<std::unique_ptr<Realm>> start(Path const& folder, Residents);

    /// The file that `OMBRIVANTEL_SERVICE_PROFILE` must name.
    Path profile_file() const { return premises_.profile_file(); }
    ServiceProfile const& profile() const { return premises_.profile(); }

    FrontDoor& front_door() { return *front_door_; }
    ChatWorld& world() { return world_; }
    LiveService& live() { return *live_; }
    ScrWorld& scr_world() { return scr_world_; }
    Wc3World& wc3_world() { return wc3_world_; }

    /// Simulates a lost network connection.
    void cut_connections();

private:
    Realm(Premises, NativeGate, Residents);

    Result<> open_servers();
    void serve_native(net::TcpStream);
    std::vector<ClassicService> classic_services();
    bgs::NativeHandoff hand_off_to_native(Account const&);
    HandOff::ToClassic hand_off_to_classic(ProductKind, ClassicAdmission);

    Premises premises_;
    NativeGate const gate_;
    Admissions admissions_;
    ChatWorld world_;
    ScrWorld scr_world_;
    Wc3World wc3_world_;

    // Declared last, so that the servers' threads end before the members that they use.
    std::unique_ptr<LiveService> live_;
    std::optional<net::Server> depot_;
    std::optional<net::Server> native_;
    std::optional<ClassicEdge> classic_edge_;
    std::optional<net::Server> releases_;
    std::unique_ptr<FrontDoor> front_door_;
};

} // namespace realm
