#pragma once
#include "realm/classic/world.h"
#include "realm/wc3/visit.h"

namespace realm {

/// The Warcraft III chat service.
class Wc3World : public ClassicWorld<Wc3Stage, Wc3Visit> {
public:
    explicit Wc3World(Residents);
};

} // namespace realm
