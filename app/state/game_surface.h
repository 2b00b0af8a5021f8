#pragma once

#include "core/session/commands.h"
#include "core/session/events.h"
#include "system/clock.h"
#include "toolkit/window.h"
#include "ui/products/portrait.h"

#include <span>

namespace app {

struct ChatInputs;
struct OmbrivantelView;

/// An action that is due at a certain time. `meet` performs the action, and clears or moves the deadline.
struct Deadline {
    std::optional<Instant> (*when)(OmbrivantelView const&);
    void (*meet)(OmbrivantelView&, Instant now);
};

/// What a game's card and account menu show. Empty fields are filled in from the `ProductSession`.
struct GameSummary {
    std::optional<std::string> channel;      ///< The name of the channel in view.
    std::optional<std::size_t> online_count; ///< Empty unless the user is in that channel.

    // The user's entry in the channel's member list.
    std::optional<std::string> name;
    std::optional<std::string> clan_tag;
    std::optional<ui::PortraitImage> portrait;
    std::optional<std::string> presence;
    std::optional<toolkit::Color> presence_color;
};

/// A game's interface to the rest of the client. Every game must set the functions that are null here. The functions
/// for the session are called whether or not the game is shown.
struct GameSurface {
    /// Creates the game's state from stored data or, in a preview, from samples. Called before all other functions.
    void (*start)(OmbrivantelView&) = nullptr;

    // The window.

    /// The game's window, which covers its parent element. `app/shell` handles the keys and the fade-in, and draws the
    /// dialogs above.
    toolkit::Element (*render)(OmbrivantelView&, toolkit::Window&) = nullptr;
    /// The content of `ShellOverlay::ClanHall`.
    toolkit::Element (*render_clan_hall)(OmbrivantelView&, toolkit::Window&) = [](auto&, auto&) {
        return toolkit::Element{};
    };
    ChatInputs& (*inputs)(OmbrivantelView&) = nullptr;
    /// The channel or party in view, joined or not. The key is empty if there is none.
    session::Audience (*audience)(OmbrivantelView const&) = nullptr;
    /// The stored draft for an audience. Null if the audience has no open channel.
    std::string* (*draft_for)(OmbrivantelView&, session::Audience const&) = nullptr;
    /// Updates the game's state from the text inputs. Called before each frame and each key, since several keys may
    /// arrive between frames.
    void (*follow_inputs)(OmbrivantelView&, toolkit::Window&) = nullptr;
    /// Handles a key while no overlay or dialog is open. Returns whether the key was handled.
    bool (*key)(OmbrivantelView&, toolkit::Event const&) = nullptr;
    /// Removes animations that have ended, and returns whether any is still running. Called before each frame that
    /// shows the game.
    bool (*settle)(OmbrivantelView&, Instant now) = nullptr;

    // The session.

    /// Performed on time even while no frames are drawn.
    std::span<Deadline const> deadlines;
    /// Adds the game's own data to a connect request.
    void (*prepare_connect)(OmbrivantelView const&, session::ConnectRequest&) = [](auto&, auto&) {};
    /// Handles an event of the game's chat. Returns whether a new frame is needed.
    bool (*event)(OmbrivantelView&, session::ClientEvent) = nullptr;
    /// Adds a line to the transcript in view. Returns false if there is none.
    bool (*status_line)(OmbrivantelView&, std::string const&) = nullptr;
    /// Called when the session has ended or a new sign-in begins. Slots and pending requests become invalid.
    void (*offline)(OmbrivantelView&) = nullptr;
    /// Called when a sign-in has reported its account.
    void (*adopt_account)(OmbrivantelView&, std::uint64_t account_id) = [](auto&, auto) {};
    /// Deletes everything that belongs to the account. Called after `offline`.
    void (*sign_out)(OmbrivantelView&) = nullptr;
    GameSummary (*summary)(OmbrivantelView const&) = nullptr;

    /// The game service's limit for chat lines and whispers, in characters, if there is one.
    std::optional<std::size_t> longest_line;

    /// Returns an error text if a message is too long. The session would refuse the message too, but only after a round
    /// trip.
    std::optional<std::string> complaint_about_length(std::string_view message) const;
};

} // namespace app
