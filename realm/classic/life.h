#pragma once
#include "product/product.h"
#include "realm/account.h"
#include "realm/agenda_thread.h"
#include "realm/cast.h"

#include <random>
#include <vector>

namespace realm {

/// The part of a classic game's world that `ClassicLife` uses. Channels are identified by their names. An action
/// that is no longer possible, such as a whisper from a resident who is now offline, does nothing.
class ClassicScene {
public:
    virtual ~ClassicScene() = default;

    /// The channels with at least one visitor.
    virtual std::vector<std::string> watched_channels() = 0;
    virtual bool is_in(Resident const&, std::string const& channel) = 0;
    virtual Mood mood_of(Resident const&) = 0;

    virtual void enter(Resident const&, std::string const& channel) = 0;
    virtual void leave(Resident const&, std::string const& channel) = 0;
    virtual void say(Resident const&, std::string const& channel, std::string const& text) = 0;
    virtual void whisper(Resident const&, Account const& visitor, std::string const& text) = 0;
    virtual void set_mood(Resident const&, Mood) = 0;
};

/// Simulates the residents of a classic game: they talk, come and go, greet visitors and answer them. Every call needs
/// the world's lock.
class ClassicLife {
public:
    ClassicLife(ProductKind, ClassicScene&, std::recursive_mutex& world);

    void on_arrival(Account const& visitor);
    void on_join(Account const& visitor, std::string channel);
    void on_line(Account const& visitor, std::string channel, std::string text);
    /// The addressee may be anybody, but only residents answer.
    void on_whisper(Account const& visitor, std::uint64_t to_account_id, std::string text);

private:
    using Fits = std::function<bool(Resident const&)>;

    void plan(Duration delay, std::function<void()> action);
    void greet(Account const& visitor, std::string const& channel);
    void answer(Account const& visitor, std::string const& channel, std::string const& text);
    void pass_time();
    void chat_in(std::string const& channel);
    void come_or_go(std::string const& channel);
    void change_a_mood();

    Resident const* anybody_who(Fits const&);
    /// Returns an available resident in the channel other than `left_out`, or null.
    Resident const* listener_in(std::string const& channel, Resident const* left_out = nullptr);

    ProductKind const game_;
    ClassicScene& scene_;
    std::minstd_rand chance_;
    std::size_t exchanges_held_ = 0;
    bool is_time_passing_ = false;
    Agenda agenda_{real_clock()};
    AgendaThread agenda_thread_;
};

} // namespace realm
