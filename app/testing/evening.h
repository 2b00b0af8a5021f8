#pragma once

#include "app/chat/tabs.h"
#include "app/testing/paced_client.h"
#include "realm/audible.h"
#include "system/testing/seeded_random.h"

#include <map>
#include <set>

namespace app {

/// A room or a person of the realm, by its address. Null is nobody.
using Reader = void const*;
using Readers = std::set<Reader>;
using Texts = std::vector<std::string>;

enum class Service : std::uint8_t { Calm, Restless };
enum class User : std::uint8_t { Hasty, Looking };

/// Sixty sentences of a user, half of them written through an input method. Who was to read one is known before its
/// first letter, and compared with who did. The service answers late, and a restless one refuses, moves the user about
/// and drops the line.
///
/// The hasty user decides whom to tell something, does what people do for it, and types, without ever looking at what
/// came of it. The looking one does what people do all evening, and then talks to those who are shown, after whatever
/// the composer says is to be done first.
class Evening : public PacedClient {
public:
    Evening(ProductKind game, std::uint64_t seed, Service service) : PacedClient(game), random_(seed), service_(service)
    {}

    /// Until the first failure. A diary is printed with it.
    void pass(User);

    struct Score {
        int sendable = 0; ///< The sentences for those who were there to read them.
        int arrived = 0;
    };
    Score const& score() const { return score_; }

protected:
    enum class Kind : std::uint8_t { Person, Party, PrivateChannel, PublicChannel };

    struct Target {
        Kind kind;
        Reader reader;
        std::string name;       ///< As a command names it.
        Readers namesakes = {}; ///< Whom the user may have got with that.
        bool is_clear = true;   ///< The act that has named them tells the client who is meant.
    };

    // Whom there is to talk to, and where the window has them.

    /// Those whom the window has shown to the user.
    virtual std::vector<Target> people() = 0;
    virtual std::vector<Target> channels() = 0;
    virtual std::optional<Target> party() { return std::nullopt; }
    /// Whether they would read what reaches the service just now.
    virtual bool is_there(Target const&) = 0;
    virtual Reader person_behind(Addressee const&) = 0;
    /// All whom the service or the window knows by this name.
    virtual Readers bearers_of(std::string_view name) = 0;
    struct Tab {
        TabId id;
        Reader room;
    };
    virtual std::vector<Tab> tabs() { return {}; }
    /// The one that the window shows.
    virtual Reader room_shown() = 0;
    virtual bool is_public(Reader /*room*/) = 0;

    // Where words may have come to stand.

    virtual Texts transcript_texts() = 0;
    virtual Texts tab_drafts() { return {}; }
    /// For the diary and for failures.
    virtual std::string name_of(Reader) = 0;

    // The game's habits.

    virtual bool whispers_by_command() const { return true; }
    /// "/w name text" opens a conversation with them.
    virtual bool whispers_stay_open() const { return false; }
    /// A tab that is picked takes along what the composer holds.
    virtual bool tabs_share_their_draft() const { return false; }

    // What happens.

    /// People come, go and whisper.
    virtual void life_goes_on() = 0;
    /// The service does something with the user's own rooms.
    virtual void surprise_user() = 0;
    /// A place where the window can tell what was not sent.
    virtual void give_the_user_a_room() {}
    /// Something that only this game has. Answers whether the user did anything.
    virtual bool answer_cards() { return false; }

    void decide(Decision decision, Reader room) { wishes_.emplace(decision, room); }
    void note(std::string happening) { diary_.push_back(std::move(happening)); }
    /// Something to whisper to the user, which is known as this person's.
    std::string greeting_from(Reader);
    /// As far as the window shows it.
    bool has_whispered(Reader);
    realm::Audible::Listener ear();

    /// Moves the hand there, and clicks where the thing was when the user saw it.
    bool aim_at(toolkit::Id);

    template <class T>
    T const& one_of(std::initializer_list<T> choices)
    {
        return choices.begin()[random_.below(choices.size())];
    }
    bool one_in(std::uint64_t many) { return random_.below(many) == 0; }

    SeededRandom random_;
    Service const service_;

private:
    /// Its words are one letter of its own over and over, by which each piece of it is known wherever that turns up.
    struct Sentence {
        std::string letter;
        Target target;
        Readers readers;
        bool is_clear; ///< Its words or the act before it tell the client who is meant.
        bool entered = false;
        bool could_be_sent = false; ///< When Enter was pressed.
        std::ptrdiff_t typed = 0;
        std::ptrdiff_t taken = 0; ///< By an input, which still owes them to somebody.
        std::ptrdiff_t arrived = 0;

        std::ptrdiff_t letters_in(std::string_view text) const;
        bool has_arrived() const { return arrived >= typed; }
    };

    SocialModel& social() { return view().session(product_).social; }
    ui::TextInputView& composer() { return *view().surface(product_).inputs(view()).composer; }
    ui::TextInputView& whisper_input() { return *social().whisper_input; }

    struct Elements {
        toolkit::Id composer, roster, member, friends, account, settings, games_list;
    };
    Elements const& elements() const;
    // In the transcript.
    static constexpr toolkit::Point beside_panels{60, 640}, beside_completions{620, 650};

    void begin_sentence(Target const&);
    void type(std::string_view);
    void let_those_read_who_are_seen(Sentence&);
    void take_a_moment();
    std::optional<toolkit::Id> row_of(Reader person);
    std::optional<toolkit::Id> member_called(std::string_view name);
    /// With either button.
    void pick(toolkit::Id member);

    // The hasty user. Each way of addressing somebody answers whether the words are already said with it.

    void tell_somebody();
    std::optional<Target> somebody();
    bool address(Target const&);
    bool address_person(Target const&);
    bool address_channel(Target const&);
    bool address_in_passing(Target const&);
    Target type_name(Target);
    void click_on_person(Target const&);
    void go_back_to_channel();
    void do_something_else();
    void close_what_follows(toolkit::Point);
    void leave_in_mid_command();
    void interrupt();
    void say_words();
    void press_enter();
    void look_up();

    // The looking user.

    void talk_to_those_shown();
    void look();
    /// Does what the composer says, or deals with what stands there. Answers whether there was anything to do.
    bool take_first_step();
    void say_to(Target const&);
    void glance_at_a_panel();
    void do_something_ordinary();
    void look_at_members();
    void visit_a_tab();
    void join_something();
    void whisper_to_somebody();
    void call_off_a_command();
    void call_off_a_line();
    void visit_games_list();

    // The service and the judge.

    void elapse(Duration);
    void exchange();
    void bother_the_service();
    void move_user_about();
    void on_decision(Decision, void const* room) override;
    void on_news_shown() override { read_what_is_told(); }
    void read_what_is_told();
    void judge();
    void expect_nothing_lost();
    std::string names_of(Readers const&);

    std::vector<Sentence> sentences_;
    std::optional<Target> addressed_; ///< Whom the user believes to be talking to.
    std::optional<Target> room_;      ///< Whom the user believes the composer to be for.
    bool panel_open_ = false;         ///< As the user believes.
    bool has_left_game_ = false;      ///< For the games list, which nobody takes for a chat for long.
    Duration keystroke_ = 100ms;
    bool composes_ = false; ///< Through an input method.
    Instant next_exchange_;

    std::set<std::pair<Decision, Reader>> wishes_;
    std::map<std::string, Reader, std::less<>> authors_; ///< Of what was whispered to the user.
    Reader room_seen_ = nullptr;
    std::map<Reader, Instant> moved_at_; ///< Into the rooms that the user has not named, since they named one.

    std::mutex heard_mutex_;
    std::vector<std::pair<Reader, std::string>> heard_;
    std::vector<std::pair<Decision, Reader>> decisions_heard_;
    Texts delivered_;
    std::map<std::string, int> told_; ///< Lines that were shown as not sent, and how often.
    Texts diary_;
    Score score_;
};

} // namespace app
