#pragma once

#include "realm/account.h"
#include "realm/chat/depot.h"
#include "realm/chat/life.h"

#include <condition_variable>

namespace realm {

enum class Residents {
    None,   ///< An empty world.
    Quiet,  ///< The cast sits in its channels and does only what a script says.
    Lively, ///< They talk, come and go, answer and invite.
};

/// The StarCraft II chat service. Any thread may use it.
class ChatWorld {
public:
    /// Keeps the world still for as long as it lives: `world.stage()->say(kestrel, general, "hi")`. A thread may
    /// hold several at once.
    class HeldStage {
    public:
        Stage& operator*() const { return stage_; }
        Stage* operator->() const { return &stage_; }

    private:
        friend ChatWorld;
        HeldStage(Stage& stage, std::recursive_mutex& mutex) : stage_(stage), lock_(mutex) {}

        Stage& stage_;
        std::unique_lock<std::recursive_mutex> lock_;
    };

    enum class Handling { AsUsual, Swallowed };

    /// Sees every request first, on the connection's thread, while the world stands still.
    using Interceptor = std::function<Handling(Visitor&, ChatRequest const&)>;

    explicit ChatWorld(Residents);

    /// Answers a signed-in client until its connection ends. Every call must have returned before the world goes.
    void serve(Account const&, NativeLink&);

    HeldStage stage() { return {stage_, mutex_}; }
    Depot& depot() { return depot_; }
    void intercept(Interceptor);

private:
    Person& character_of(Account const&);
    void take(ChatRequest const&, Visitor&);
    void live(std::stop_token);

    std::recursive_mutex mutex_;
    Stage stage_;
    Depot depot_;
    Interceptor interceptor_;
    std::optional<Life> life_;
    std::condition_variable_any agenda_changed_;
    std::jthread living_;
};

} // namespace realm
