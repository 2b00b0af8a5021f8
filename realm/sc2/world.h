#pragma once

#include "realm/account.h"
#include "realm/agenda_thread.h"
#include "realm/sc2/depot.h"
#include "realm/sc2/life.h"

namespace realm {

/// The StarCraft II chat service. Any thread may use it.
class ChatWorld {
public:
    using HeldStage = Held<Stage>;

    enum class Handling { AsUsual, Swallowed };

    /// Called with each request before the service handles it, on the connection's thread and under the world's lock.
    using Interceptor = std::function<Handling(Visitor&, ChatRequest const&)>;

    explicit ChatWorld(Residents);

    /// Serves a signed-in client until its connection ends. Every call must have returned before the world is
    /// destroyed.
    void serve(Account const&, NativeLink&);

    HeldStage stage() { return {stage_, mutex_}; }
    Depot& depot() { return depot_; }
    void intercept(Interceptor);

private:
    Person& character_of(Account const&);
    void take(ChatRequest const&, Visitor&);

    std::recursive_mutex mutex_;
    Stage stage_;
    Depot depot_;
    Interceptor interceptor_;
    std::optional<Life> life_;
    std::optional<AgendaThread> agenda_thread_;
};

} // namespace realm
