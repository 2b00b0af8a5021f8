#pragma once

#include "core/whisper_target.h"
#include "system/clock.h"
#include "toolkit/scroll.h"
#include "ui/foundation/text_input.h"
#include "ui/products/social/person.h"

#include <array>
#include <deque>
#include <map>

namespace app {

using ui::PortraitImage;
using ui::PresenceStatus;

/// What a person's lines and counts are kept under, unless a namesake's are: the name without its number.
std::string peer_key(std::string_view name);

/// A friend, or someone else with whom there is a conversation.
struct SocialEntry {
    std::string name;      ///< The peer key, which is also what shows.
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

/// Oldest first, and never empty.
using WhisperThread = std::deque<WhisperLine>;

/// One game's friends and whispers, and the state of the panel that shows them.
struct SocialModel {
    static constexpr Duration slide_time = 260ms;
    static constexpr std::size_t max_thread_lines = 500;

    std::vector<SocialEntry> entries; ///< The friends.

    // By the conversation's key.
    std::map<std::string, WhisperThread> threads;
    std::map<std::string, std::uint64_t> unread;
    std::map<std::string, std::string> addressees; ///< With whom each conversation is.

    std::optional<std::uint64_t> threads_account_id; ///< Whose whispers these are.

    /// How to reach people beside the friends list, by the name that they were addressed with or whispered under.
    std::map<std::string, WhisperTarget> targets;
    /// What came back while its conversation was not open, by the name that it was addressed to.
    std::map<std::string, std::string> unsent;

    std::optional<std::string> selected_peer;  ///< The key of the conversation that is open or sliding out.
    bool conversation_open = false;            ///< The panel shows it, and not the lists.
    bool input_active = false;                 ///< Enter sends what `whisper_input` holds.
    std::optional<Instant> transition_started; ///< Of the slide towards whatever `conversation_open` says.
    std::array<bool, 2> collapsed{};           ///< The sections WHISPERS and FRIENDS.
    std::shared_ptr<ui::TextInputView> whisper_input = ui::TextInputView::create("Write a message");
    toolkit::Scroll results_scroll = toolkit::new_scroll();
    toolkit::Scroll conversation_scroll = toolkit::new_scroll();

    /// The key of the conversation with that person. One of a name gets a key of their own if the peer key's
    /// conversation
    /// is known to be with another.
    std::string key_of(std::string const& name) const;
    /// The name under which to reopen a peer's conversation, and to which its lines go.
    std::string addressee_of(std::string const& key) const;
    /// The friend with whom that conversation is, if it is with one.
    SocialEntry const* friend_of(std::string const& key) const;
    /// That friend, or else a placeholder.
    SocialEntry entry_of(std::string const& key) const;
    /// How a whisper reaches the peer just now.
    WhisperTarget target_of(std::string const& key) const;
    std::size_t online_friends() const;
    /// Those who are online first, and then by name.
    std::vector<SocialEntry const*> friends_without_thread() const;
    std::uint64_t unread_total() const;
    /// The lines of the selected conversation. Null if there are none yet.
    WhisperThread const* open_thread() const;

    /// Counts the line as unread unless it is the user's own or its conversation is open. With a `way_back`, which
    /// every game should give for what it receives, `peer` names one person alone, as the friends list would, and
    /// answers go there.
    void record_whisper(std::string_view peer, std::string text, bool outgoing, std::string time_text,
                        std::optional<WhisperTarget> way_back = {});
    /// Puts a whisper that could not be sent back into its conversation's input, unless the user has begun the next.
    void give_back(std::string const& peer, std::string text);

    /// `name` is a friend's `full_name`, an `addressee_of`, or what the user typed. Focuses the input.
    void open_conversation(std::string const& name, toolkit::Window&, Instant now);
    /// Starts the slide back to the lists. The caller takes the focus from the input.
    void back_to_lists(Instant now);
    /// Shows the lists at once.
    void reset_conversation();
    /// From 0, with the lists in view, to 1, with the conversation.
    float slide_progress(Instant now) const;
    /// Ends a slide whose time is up. Answers whether one goes on.
    bool settle(Instant now);

    /// At the start of a sign-in. The whispers stay, since the same account is likely to come back.
    void forget_friends();
    /// Drops the whispers if they are those of another account.
    void adopt_account(std::uint64_t account_id);
    void clear();
};

} // namespace app
