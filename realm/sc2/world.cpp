/*
 * Runs a client's session on the thread that calls `serve`, while one mutex guards the stage that
 * the sessions share. A session finds or creates the account's character, arrives on the stage,
 * answers requests until a read fails, and then departs. A request passes the interceptor before
 * it is answered and shown to the residents' life, if there is one.
 */
#include "realm/sc2/world.h"

#include "realm/sc2/answers.h"
#include "realm/sc2/cast.h"
#include "realm/sc2/directory.h"
#include "system/trace.h"

#include <algorithm>

namespace realm {

ChatWorld::ChatWorld(Residents residents)
{
    if (residents != Residents::None)
        bring_in_cast(stage_);
    if (residents == Residents::Lively) {
        life_.emplace(stage_, real_clock());
        // The thread works on `life_`, which must therefore exist first. Both are set together, so
        // `take` checks only `life_`.
        agenda_thread_.emplace(*life_, mutex_);
    }
}

void ChatWorld::serve(Account const& account, NativeLink& link)
{
    std::unique_lock lock(mutex_);
    Visitor visitor(character_of(account), link);
    stage_.arrive(visitor);
    offer_character(visitor);
    // Reading waits for the client. Holding the lock through the loop would shut out the other
    // sessions, so `take` locks anew for each request.
    lock.unlock();

    auto request = link.read(read_chat_request);
    for (; request; request = link.read(read_chat_request))
        take(*request, visitor);
    trace_line(fmt::format("realm: {} has gone: {}", account.name, request.error().to_string()));
    stage()->depart(visitor);
}

void ChatWorld::intercept(Interceptor interceptor)
{
    std::scoped_lock const lock(mutex_);
    interceptor_ = std::move(interceptor);
}

/// An account keeps its character, with its clubs, for the lifetime of the world.
Person& ChatWorld::character_of(Account const& account)
{
    auto const known = std::ranges::find(stage_.people(), account.id, &Person::account_id);
    if (known != stage_.people().end())
        return *known;
    auto& person = stage_.add({.name = account.name, .portrait = portrait_by_number(account.id)});
    person.account_id = account.id;
    person.clubs = {club_id::night_shift};
    return person;
}

void ChatWorld::take(ChatRequest const& request, Visitor& visitor)
{
    std::scoped_lock const lock(mutex_);
    // Once the stage has another visitor for this person, requests from this connection are
    // dropped without an answer.
    bool const is_superseded = stage_.visitor_of(visitor.person()) != &visitor;
    if (is_superseded || (interceptor_ && interceptor_(visitor, request) == Handling::Swallowed))
        return;
    answer(request, visitor, stage_, depot_);
    if (life_) {
        life_->notice(visitor, request);
        agenda_thread_->wake();
    }
}

} // namespace realm
