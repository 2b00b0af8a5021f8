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

/// Something that waits for its time. Meeting it clears or moves the deadline.
struct Deadline {
    std::optional<Instant> (*when)(OmbrivantelView const&);
    void (*meet)(OmbrivantelView&, Instant now);
};

/// What a game's card and its account menu tell of it. What is left out follows from the session.
struct GameSummary {
    std::optional<std::string> channel;      ///< The one that is shown.
    std::optional<std::size_t> online_count; ///< None unless the user is in that channel just now.

    // The user, as that channel lists them.
    std::optional<std::string> name;
    std::optional<std::string> clan_tag;
    std::optional<ui::PortraitImage> portrait;
    std::optional<std::string> presence;
    std::optional<toolkit::Color> presence_color;
};

/// All that the rest of the client knows of a game: one row of functions. Every game fills in those that start as null.
/// Those about the session are called whether or not the game is shown.
struct GameSurface {
    /// Makes the game's state, with what was stored or, in a preview, with samples. Comes before all others.
    void (*start)(OmbrivantelView&) = nullptr;

    // The window.

    /// Covers its parent. The frame around it hears the keys, fades it in and lays the dialogs over it.
    toolkit::Element (*render)(OmbrivantelView&, toolkit::Window&) = nullptr;
    /// What `ShellOverlay::ClanHall` shows.
    toolkit::Element (*render_clan_hall)(OmbrivantelView&, toolkit::Window&) = [](auto&, auto&) {
        return toolkit::Element{};
    };
    ChatInputs& (*inputs)(OmbrivantelView&) = nullptr;
    /// The channel or party in view, joined or not. Without a key if there is none.
    session::Audience (*audience)(OmbrivantelView const&) = nullptr;
    /// Where a half-written line waits for this audience. Null if it has no open channel.
    std::string* (*draft_for)(OmbrivantelView&, session::Audience const&) = nullptr;
    /// Takes in what has been typed. Comes before each frame and each key, since several keys may come between frames.
    void (*follow_inputs)(OmbrivantelView&, toolkit::Window&) = nullptr;
    /// A key with nothing above the window. Answers whether it was taken.
    bool (*key)(OmbrivantelView&, toolkit::Event const&) = nullptr;
    /// Before each frame that shows the game: forgets the motions that have ended. Answers whether any goes on.
    bool (*settle)(OmbrivantelView&, Instant now) = nullptr;

    // The session.

    /// Met in time even while no frames are drawn.
    std::span<Deadline const> deadlines;
    /// Adds what is the game's own to a request to connect.
    void (*prepare_connect)(OmbrivantelView const&, session::ConnectRequest&) = [](auto&, auto&) {};
    /// An event about the game's chat. Answers whether there is anything new to draw.
    bool (*event)(OmbrivantelView&, session::ClientEvent) = nullptr;
    /// Writes into the transcript that is shown. Answers whether there was one.
    bool (*status_line)(OmbrivantelView&, std::string const&) = nullptr;
    /// The session has ended, or a sign-in for the next one has begun: slots and requests mean nothing any more.
    void (*offline)(OmbrivantelView&) = nullptr;
    /// A sign-in has told whose session it will be.
    void (*adopt_account)(OmbrivantelView&, std::uint64_t account_id) = [](auto&, auto) {};
    /// After `offline`: nothing of the account may stay.
    void (*sign_out)(OmbrivantelView&) = nullptr;
    GameSummary (*summary)(OmbrivantelView const&) = nullptr;

    /// In characters, if the game's service has such a limit on lines and whispers.
    std::optional<std::size_t> longest_line;

    /// Why a message is too long to be sent, if it is. The session would refuse it too, but only after a round trip.
    std::optional<std::string> complaint_about_length(std::string_view message) const;
};

} // namespace app
