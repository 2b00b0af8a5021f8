#pragma once
#include "realm/admissions.h"
#include "realm/classic/life.h"
#include "realm/classic/link.h"
#include "realm/wc3/stage.h"

namespace realm {

/// The Warcraft III chat service. Any thread may use it.
class Wc3World {
public:
    /// Sees every request first, on the connection's thread, while the world stands still. True if it has dealt with
    /// it.
    using Interceptor = std::function<bool(ClassicLink&, classic::ClassicFrame const&)>;

    explicit Wc3World(Residents);

    /// Answers a client until its connection ends. Every call must have returned before the world goes.
    void serve(ClassicLink&, Admissions&);

    Held<Wc3Stage> stage() { return {stage_, mutex_}; }
    void intercept(Interceptor);

private:
    std::recursive_mutex mutex_;
    Wc3Stage stage_;
    Interceptor interceptor_;
    std::unique_ptr<ClassicScene> scene_;
    std::unique_ptr<ClassicLife> life_;
};

} // namespace realm
