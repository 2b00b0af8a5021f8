#pragma once
#include "realm/admissions.h"
#include "realm/classic/life.h"
#include "realm/classic/link.h"

namespace realm {

/// A classic game's chat service: its `Stage`, and a `Visit` for each client. Any thread may use it.
template <class Stage, class Visit>
class ClassicWorld {
public:
    /// Called with each request before the service handles it, on the connection's thread and under the world's lock.
    /// Returns true if the service must ignore the request.
    using Interceptor = std::function<bool(ClassicLink&, classic::ClassicFrame const&)>;

    /// Serves a client until its connection ends. Every call must have returned before the world is destroyed.
    void serve(ClassicLink& link, Admissions& admissions)
    {
        Visit visit(link, admissions, stage_, life_.get());
        while (auto const request = link.next_request()) {
            std::scoped_lock const lock(mutex_);
            if (!interceptor_ || !interceptor_(link, *request))
                visit.answer(*request);
        }
        std::scoped_lock const lock(mutex_);
        visit.end();
    }

    Held<Stage> stage() { return {stage_, mutex_}; }

    void intercept(Interceptor interceptor)
    {
        std::scoped_lock const lock(mutex_);
        interceptor_ = std::move(interceptor);
    }

protected:
    /// `Scene` is the game's `ClassicScene`. Only lively residents need one.
    template <class Scene>
    ClassicWorld(ProductKind game, Residents residents, std::in_place_type_t<Scene>)
    {
        if (residents != Residents::None)
            bring_in_cast(stage_);
        if (residents == Residents::Lively) {
            scene_ = std::make_unique<Scene>(stage_);
            life_ = std::make_unique<ClassicLife>(game, *scene_, mutex_);
        }
    }

private:
    std::recursive_mutex mutex_;
    Stage stage_;
    Interceptor interceptor_;
    std::unique_ptr<ClassicScene> scene_;
    std::unique_ptr<ClassicLife> life_;
};

} // namespace realm
