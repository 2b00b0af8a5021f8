#pragma once

#include "core/conversation_id.h"
#include "core/whisper_target.h"
#include "system/clock.h"
#include "toolkit/scroll.h"
#include "ui/foundation/text_input.h"
#include "ui/products/social/person.h"

#include <array>
#include <deque>
#include <list>
#include <set>

namespace app {

using ui::PortraitImage;
using ui::PresenceStatus;

/// Someone to whisper with. The session tells who that is; a name alone is what the user has typed.
struct Addressee {
    std::string name; ///< With its number, where that is known.
    WhisperTarget target = {WhisperTarget::Name{name}};

    auto operator<=>(Addressee const&) const = default;
};

/// A friend, or someone else with whom there is a conversation.
struct SocialEntry {
    std::string name;      ///< As it shows.
    std::string full_name; ///< With its number.
    std::optional<PortraitImage> portrait;
    WhisperTarget target;
    PresenceStatus presence = PresenceStatus::Unknown;
    std::optional<WhisperTarget> character; ///< By which a friend was known before it was clear who that is.

    static SocialEntry of(Addressee const&);

    bool is(WhisperTarget const& person) const { return target == person || character == person; }
    bool online() const { return presence != PresenceStatus::Offline && presence != PresenceStatus::Unknown; }
    Addressee addressee() const { return {full_name, target}; }
    ui::social::Person person() const { return {name, portrait, presence}; }
    bool operator==(SocialEntry const&) const = default;
};

struct WhisperLine {
    std::string time_text;
    std::string text;
    bool outgoing = false;
    std::uint64_t number = 0; ///< Greater than that of every earlier one, whoever that was for.
};

/// Oldest first.
using WhisperThread = std::deque<WhisperLine>;

/// All that there is with one person.
struct Conversation {
    ConversationId id = 0;
    Addressee peer;
    WhisperThread thread;
    std::uint64_t unread = 0;
    std::string draft;               ///< What was typed or has come back, while the input is another's.
    std::set<ConversationId> united; ///< Those that it has taken in. Something may still come back to them.

    bool is_listed() const { return !thread.empty() || !draft.empty(); }
    /// Behind what waits already.
    void keep_draft(std::string const& text);
};

/// One game's friends and whispers, and the state of the panel that shows them.
struct SocialModel {
    static constexpr Duration slide_time = 260ms;
    static constexpr std::size_t max_thread_lines = 500;

    std::vector<SocialEntry> entries; ///< The friends.

    std::list<Conversation> conversations;
    ConversationId last_id = 0;                            ///< No later conversation gets one that there was.
    std::uint64_t next_line = 0;                           ///< Of whichever conversation.
    std::optional<std::uint64_t> conversations_account_id; ///< Whose whispers these are.

    Conversation* selected = nullptr;          ///< The one that is open or sliding out.
    bool conversation_open = false;            ///< The panel shows it, and not the lists.
    std::optional<Instant> transition_started; ///< Of the slide towards whatever `conversation_open` says.
    std::array<bool, 2> collapsed{};           ///< The sections WHISPERS and FRIENDS.
    /// What stands there is for the selected conversation.
    std::shared_ptr<ui::TextInputView> whisper_input = ui::TextInputView::create("Write a message");
    toolkit::Scroll results_scroll = toolkit::new_scroll();
    toolkit::Scroll conversation_scroll = toolkit::new_scroll();

    /// Gives those who share a name their numbers, and each the whispers from before it was clear who that is.
    void set_friends(std::vector<SocialEntry>);
    /// Null for anybody else.
    SocialEntry const* friend_of(WhisperTarget const&) const;
    /// A friend's character as that friend, and anybody else as they are.
    Addressee known_as(Addressee const&) const;
    /// That friend or, with their number if they have another's name, whoever else it is.
    SocialEntry entry_of(Addressee const&) const;
    /// Friends keep their plain names, unless somebody has no other.
    SocialEntry entry_of(SocialEntry known_friend) const;

    /// The conversation of that number, or else the one with that person, which may be new.
    Conversation& conversation_with(Addressee const&, ConversationId = 0);
    /// Those that have lines or a draft, by name.
    std::vector<Conversation const*> listed_conversations() const;
    std::size_t online_friends() const;
    /// Those who are online first, and then by name.
    std::vector<SocialEntry const*> friends_without_thread() const;
    std::uint64_t unread_total() const;

    /// Counts the line as unread unless it is the user's own or its conversation is open. With an id, it belongs to
    /// that conversation, and `peer` is who was behind the name that was addressed there.
    void record_whisper(Addressee const& peer, std::string text, bool outgoing, std::string time_text,
                        ConversationId = 0);
    /// The user's whisper was not delivered, and says so in the conversation, where it may have stood already.
    void unsay(ConversationId, Addressee const& peer, std::string const& text, std::string time_text);

    /// Takes in what there is with the same person in another conversation.
    void unite(Conversation&);

    /// At once, if it is still there.
    void show_conversation(ConversationId);
    /// Focuses the input.
    void open_conversation(Addressee const&, toolkit::Window&, Instant now, ConversationId = 0);
    /// Starts the slide back to the lists. The caller takes the focus from the input.
    void back_to_lists(Instant now);
    /// Shows the lists at once. What was being typed waits for the conversation to be opened again.
    void reset_conversation();
    /// From 0, with the lists in view, to 1, with the conversation.
    float slide_progress(Instant now) const;
    /// Ends a slide whose time is up. Answers whether one goes on.
    bool settle(Instant now);

    /// At the start of a sign-in. The whispers stay, since the same account is likely to come back.
    void forget_friends();
    /// Drops the whispers if they are those of another account. Answers whether they are.
    bool adopt_account(std::uint64_t account_id);
    void clear();
};

} // namespace app
