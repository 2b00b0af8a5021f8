#pragma once
#include "realm/admissions.h"
#include "realm/classic/life.h"
#include "realm/scr/stage.h"

namespace realm {

/// The StarCraft: Remastered chat service. Any thread may use it.
class ScrWorld {
public:
    /// Sees every request first, on the connection's thread, while the world stands still. True if it has dealt with
    /// it.
    using Interceptor = std::function<bool(ClassicLink&, classic::ClassicFrame const&)>;

    explicit ScrWorld(Residents);

    /// Answers a client until its connection ends. Every call must have returned before the world goes.
    void serve(ClassicLink&, Admissions&);

    Held<ScrStage> stage() { return {stage_, mutex_}; }
    void intercept(Interceptor);

private:
    std::recursive_mutex mutex_;
    ScrStage stage_;
    Interceptor interceptor_;
    std::unique_ptr<ClassicScene> scene_;
    std::unique_ptr<ClassicLife> life_;
};

} // namespace realm
