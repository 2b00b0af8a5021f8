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

/// A user who types without looking up, in a game whose service is in no better order. What the user types is judged at
/// the other end: by those whom the service lets read it.
class HastyEvening : public PacedClient {
public:
    HastyEvening(ProductKind game, std::uint64_t seed) : PacedClient(game), random_(seed) {}

    /// Until the first failure. A diary is printed with it.
    void pass();

protected:
    // What the window shows, and whom the realm knows by that.

    virtual Reader room_shown() = 0;
    virtual Reader party_shown() { return nullptr; }
    /// Plain lines go to the party.
    virtual bool in_party_mode() { return false; }
    virtual Reader person_behind(Addressee const&) = 0;
    /// All whom the user may mean by a name.
    virtual Readers bearers_of(std::string_view name) = 0;
    /// Among people of whom the window shows none, there is nobody to choose.
    virtual bool is_in_sight(Reader /*person*/) { return true; }
    struct Tab {
        TabId id;
        Reader room;
    };
    virtual std::vector<Tab> tabs() { return {}; }
    virtual Texts transcript_texts() = 0;
    virtual Texts tab_drafts() { return {}; }
    /// What Enter would pick from a popup.
    virtual std::string lit() { return {}; }
    /// The same, once it has been picked.
    virtual std::string picked() { return {}; }
    /// For the diary and for failures.
    virtual std::string name_of(Reader) = 0;

    // What happens.

    /// What the next line begins with. One that ends in a word needs no more.
    virtual std::string command() { return {}; }
    virtual void service_acts() = 0;
    /// What the service does while it has words of the user's in its hands.
    virtual void surprise_user() = 0;
    /// A place where the window can tell what was not sent.
    virtual void give_the_user_a_room() {}
    /// Something that only this game has.
    virtual void answer_cards() {}
    /// A tab that is picked takes along what the composer holds.
    virtual bool tabs_share_their_draft() const { return false; }

    void decide(Decision decision, Reader room) { wishes_.emplace(decision, room); }

    void note(std::string happening) { diary_.push_back(std::move(happening)); }
    /// Something to whisper to the user, which is known as this person's.
    std::string greeting_from(Reader);
    /// As far as the window shows it.
    bool has_whispered(Reader);
    realm::Audible::Listener ear();

    template <class T>
    T const& one_of(std::initializer_list<T> choices)
    {
        return choices.begin()[random_.below(choices.size())];
    }

    SeededRandom random_;

private:
    /// Its words are one letter of its own over and over, by which each piece of it is known wherever that turns up.
    struct Sentence {
        std::string letter;
        std::string to_type = {}; ///< What is left of it.
        Readers readers = {};     ///< Those who were shown at its first letter, and whom the user has picked since.
        Readers in_doubt = {};    ///< Those of whom the user has yet to pick one.
        bool begun = false;
        bool is_under_way = false; ///< Perhaps only its command.
        Reader room = nullptr;     ///< As it got under way.
        bool is_a_name = false;    ///< Of a person or a channel, since it stands where a command expects one.
        std::ptrdiff_t taken = 0;  ///< How many of its letters an input has taken, and still owes somebody.

        std::ptrdiff_t letters_in(std::string_view text) const;
    };

    struct Shown {
        Reader room; ///< Or the party, if plain lines go there.
        Reader party;
        Reader peer;
    };

    SocialModel& social() { return view().session(product_).social; }
    ui::TextInputView& composer() { return *view().surface(product_).inputs(view()).composer; }
    ui::TextInputView& whisper_input() { return *social().whisper_input; }
    bool conversation_shown();
    Reader peer_shown();
    Sentence& sentence() { return sentences_.back(); }

    void take_a_step();
    void begin_sentence();
    void type_a_letter();
    void put_in(std::string_view text, std::function<void()> const& stroke);
    void address(Sentence&, std::string_view line, Shown const&);
    void move_in_popup();
    void press_enter();
    void bother_the_service();
    void look_up();

    void pick_a_tab();
    void close_a_tab();
    void pick_a_person();
    void write_over_everything();
    void close_what_covers();
    void come_back();

    void on_decision(Decision, void const* room) override;
    void on_news_shown() override { read_what_is_told(); }
    void read_what_is_told();
    void judge();
    void expect_nothing_lost();
    std::string names_of(Readers const&);

    std::vector<Sentence> sentences_;
    std::set<std::pair<Decision, Reader>> wishes_;
    std::string choice_;                                 ///< What was lit when the user looked last.
    std::map<std::string, Reader, std::less<>> authors_; ///< Of what was whispered to the user.
    bool is_unheard_ = false;                            ///< The last letter went nowhere.
    bool has_picked_ = false;                            ///< By a click, whoever is to read what follows.
    int busy_steps_ = 0;                                 ///< For so long, the thread takes nothing from the window.

    std::mutex heard_mutex_;
    std::vector<std::pair<Reader, std::string>> heard_;
    std::vector<std::pair<Decision, Reader>> decisions_heard_;
    Texts delivered_;
    std::set<std::string> told_; ///< Lines that were shown as not sent.
    Texts diary_;
};

} // namespace app
