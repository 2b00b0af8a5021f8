#pragma once

#include "realm/agenda.h"
#include "realm/sc2/requests.h"
#include "realm/sc2/stage.h"

#include <functional>
#include <random>

namespace realm {

/// Simulates the residents: they talk, come and go, greet visitors, answer and invite them.
class Life : public Agenda {
public:
    /// The residents are the people who are on the stage during this call.
    Life(Stage&, Clock const&);

    /// Schedules the residents' reactions to a request that has been answered.
    void notice(Visitor&, ChatRequest const&);

private:
    void welcome(Person& visitor);
    void greet(Person& visitor, Room&);
    void answer_line(Person& visitor, Room&, std::string const& text);
    void answer_whisper(Person& visitor, Person& resident, std::string const& text);

    void pass_time();
    void chat_in(Room&);
    void come_or_go(Room&);
    void change_a_presence();

    /// The residents in the room who are available to talk.
    std::vector<Person*> listeners_in(Room const&) const;
    std::vector<Person*> residents_who(std::function<bool(Person const&)> const&) const;
    Person* any_of(std::vector<Person*> const&);

    Stage& stage_;
    std::vector<Person*> residents_;
    std::map<Room const*, std::size_t> usual_sizes_;
    std::minstd_rand chance_;
    std::size_t exchanges_held_ = 0;
    bool is_time_passing_ = false;
};

} // namespace realm
