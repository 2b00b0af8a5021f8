#pragma once
#include "realm/classic/world.h"
#include "realm/scr/visit.h"

namespace realm {

/// The StarCraft: Remastered chat service.
class ScrWorld : public ClassicWorld<ScrStage, ScrVisit> {
public:
    explicit ScrWorld(Residents);
};

} // namespace realm
