#pragma once

#include "core/whisper_target.h"
#include "system/clock.h"
#include "toolkit/scroll.h"
#include "ui/foundation/text_input.h"
#include "ui/products/social/person.h"

#include <array>
#include <deque>
#include <list>

namespace app {

using ui::PortraitImage;
using ui::PresenceStatus;

/// The name without its number, which is what shows.
std::string peer_key(std::string_view name);

/// Someone to whisper with, as far as we know who it is.
struct Addressee {
    std::string name; ///< With its number, where that is known.
    /// None for those of whom we only have a name, who are looked up by it when a line is sent.
    std::optional<WhisperTarget> target;

    bool operator==(Addressee const&) const = default;
};

/// A friend, or someone else with whom there is a conversation.
struct SocialEntry {
    std::string name;      ///< The peer key.
    std::string full_name; ///< With its number, which tells two friends of one name apart.
    std::optional<PortraitImage> portrait;
    WhisperTarget target;
    PresenceStatus presence = PresenceStatus::Unknown;

    /// For someone who is no friend.
    static SocialEntry placeholder(std::string_view full_name);

    bool online() const { return presence != PresenceStatus::Offline && presence != PresenceStatus::Unknown; }
    ui::social::Person person() const { return {name, portrait, presence}; }
    bool operator==(SocialEntry const&) const = default;
};

struct WhisperLine {
    std::string time_text;
    std::string text;
    bool outgoing = false;
    std::uint64_t number = 0; ///< Counted through its thread; it stays when older lines are dropped.
};

/// Oldest first.
using WhisperThread = std::deque<WhisperLine>;

/// All that there is with one person.
struct Conversation {
    Addressee peer;
    WhisperThread thread;
    std::uint64_t unread = 0;
    std::string draft; ///< What was typed or has come back, while the input is another's.
};

/// One game's friends and whispers, and the state of the panel that shows them.
struct SocialModel {
    static constexpr Duration slide_time = 260ms;
    static constexpr std::size_t max_thread_lines = 500;

    std::vector<SocialEntry> entries; ///< The friends.

    std::list<Conversation> conversations;
    std::optional<std::uint64_t> conversations_account_id; ///< Whose whispers these are.

    Conversation* selected = nullptr;          ///< The one that is open or sliding out.
    bool conversation_open = false;            ///< The panel shows it, and not the lists.
    bool input_active = false;                 ///< Enter sends what `whisper_input` holds.
    std::optional<Instant> transition_started; ///< Of the slide towards whatever `conversation_open` says.
    std::array<bool, 2> collapsed{};           ///< The sections WHISPERS and FRIENDS.
    std::shared_ptr<ui::TextInputView> whisper_input = ui::TextInputView::create("Write a message");
    toolkit::Scroll results_scroll = toolkit::new_scroll();
    toolkit::Scroll conversation_scroll = toolkit::new_scroll();

    /// The conversation with that person, which may be a new one. Whoever is a friend, or has an account, is known by
    /// that whatever their name; anybody else by their name.
    Conversation& conversation_with(Addressee const&);
    /// The friend who that is, if it is one.
    SocialEntry const* friend_of(Addressee const&) const;
    /// That friend, or else a placeholder.
    SocialEntry entry_of(Addressee const&) const;
    /// How a whisper reaches them just now.
    WhisperTarget target_of(Addressee const&) const;
    /// Those that have lines, by name.
    std::vector<Conversation const*> listed_conversations() const;
    std::size_t online_friends() const;
    /// Those who are online first, and then by name.
    std::vector<SocialEntry const*> friends_without_thread() const;
    std::uint64_t unread_total() const;

    /// Counts the line as unread unless it is the user's own or its conversation is open. The peer should have a target
    /// in whatever a game receives; answers go there.
    void record_whisper(Addressee const& peer, std::string text, bool outgoing, std::string time_text);
    /// Puts a whisper that could not be sent back into its conversation's input. False if the user has begun the next.
    bool give_back(Addressee const& peer, std::string const& text);

    /// Focuses the input.
    void open_conversation(Addressee const&, toolkit::Window&, Instant now);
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
