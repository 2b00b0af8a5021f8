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

/// The other person of a whisper. A `WhisperTarget::Name` was typed by the user; other targets come from the session.
struct Addressee {
    std::string name; ///< With the number after "#", if known.
    WhisperTarget target = {WhisperTarget::Name{name}};

    auto operator<=>(Addressee const&) const = default;
};

/// A friend, or another person with whom the user has a conversation.
struct SocialEntry {
    std::string name;      ///< As shown to the user.
    std::string full_name; ///< With the number after "#".
    std::optional<PortraitImage> portrait;
    WhisperTarget target;
    PresenceStatus presence = PresenceStatus::Unknown;
    /// The friend's StarCraft II character. Whispers carry only the character until the friends list has arrived.
    std::optional<WhisperTarget> character;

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
    std::uint64_t number = 0; ///< Increases with every line of any conversation.
};

/// The lines of a conversation, oldest first.
using WhisperThread = std::deque<WhisperLine>;

/// The whispers with one person.
struct Conversation {
    ConversationId id = 0;
    Addressee peer;
    WhisperThread thread;
    std::uint64_t unread = 0;
    std::string draft; ///< Unsent text, while the input is for another conversation.
    /// Ids of conversations that were merged into this one. Echoes and refusals may still carry such an id.
    std::set<ConversationId> merged_ids;
    /// The texts of sent whispers that are neither in `thread` nor reported as undelivered yet.
    std::multiset<std::string> unlisted;

    bool is_listed() const { return !thread.empty() || !draft.empty(); }
    /// Appends the text to the draft.
    void keep_draft(std::string const& text);
};

/// One game's friends and whispers, and the state of the panel that shows them.
struct SocialModel {
    static constexpr Duration slide_time = 260ms;
    static constexpr std::size_t max_thread_lines = 500;

    std::vector<SocialEntry> entries; ///< The friends.

    std::list<Conversation> conversations;
    ConversationId last_id = 0;  ///< The newest conversation's id. Ids are never reused.
    std::uint64_t next_line = 0; ///< The next `WhisperLine::number`.
    std::optional<std::uint64_t> conversations_account_id;

    Conversation* selected = nullptr;          ///< The conversation that is open or sliding out.
    bool conversation_open = false;            ///< The panel shows `selected` instead of the lists.
    std::optional<Instant> transition_started; ///< The start of the slide to `selected` or to the lists.
    std::array<bool, 2> collapsed{};           ///< The sections WHISPERS and FRIENDS.
    /// The text is for the selected conversation.
    std::shared_ptr<ui::TextInputView> whisper_input = ui::TextInputView::create("Write a message");
    toolkit::Scroll results_scroll = toolkit::new_scroll();
    toolkit::Scroll conversation_scroll = toolkit::new_scroll();

    /// Replaces the friends. Friends with the same name are shown by `full_name`. Whispers that carried only a friend's
    /// character are merged into the friend's conversation.
    void set_friends(std::vector<SocialEntry>);
    /// Returns null if the person isn't a friend.
    SocialEntry const* friend_of(WhisperTarget const&) const;
    /// Returns a friend's own name and target, even if `peer` is only the friend's character. Returns other people
    /// unchanged.
    Addressee known_as(Addressee const& peer) const;
    /// Returns the friend's entry, or a new entry for another person. People with the same name are shown by
    /// `full_name`.
    SocialEntry entry_of(Addressee const&) const;
    /// Returns the friend's entry, shown by `full_name` if another person in a conversation has exactly the same name.
    SocialEntry entry_of(SocialEntry known_friend) const;

    /// Returns the conversation with this id, or else the one with this person, which is created if necessary.
    Conversation& conversation_with(Addressee const&, ConversationId = 0);
    /// The conversations that have lines or a draft, sorted by name.
    std::vector<Conversation const*> listed_conversations() const;
    std::size_t online_friends() const;
    /// The friends without a listed conversation: online friends first, then by name.
    std::vector<SocialEntry const*> friends_without_thread() const;
    std::uint64_t unread_total() const;

    /// Adds a line to the conversation that `conversation_with` returns. An incoming line counts as unread unless the
    /// conversation is open. If the person was known only by a typed name, `peer` replaces the name.
    void record_whisper(Addressee const& peer, std::string text, bool outgoing, std::string time_text,
                        ConversationId = 0);
    /// Adds a "Not sent" line for a whisper that wasn't delivered. Removes the whisper itself if it is already listed.
    void report_undelivered(ConversationId, Addressee const& peer, std::string const& text, std::string time_text);

    /// Merges another conversation with the same person, if there is one, into this conversation.
    void merge_duplicate(Conversation&);

    /// Shows a conversation without an animation. Does nothing if the conversation no longer exists.
    void show_conversation(ConversationId);
    /// Slides to the conversation and focuses its input.
    void open_conversation(Addressee const&, toolkit::Window&, Instant now, ConversationId = 0);
    /// Starts the slide back to the lists. The caller takes the focus from the input.
    void back_to_lists(Instant now);
    /// Returns to the lists of whispers and friends without an animation. Typed text becomes the conversation's draft.
    void reset_conversation();
    /// From 0 for the lists to 1 for the conversation.
    float slide_progress(Instant now) const;
    /// Ends a slide that has reached its end. Returns whether one is still running.
    bool settle(Instant now);

    /// Called at the start of a sign-in. The whispers stay, since the account is probably the same.
    void forget_friends();
    /// Deletes the whispers and returns true if they belong to another account.
    bool adopt_account(std::uint64_t account_id);
    void clear();
};

} // namespace app
