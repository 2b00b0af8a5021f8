#pragma once

#include "app/pictures/picture_cache.h"
#include "app/state/asset_warmup.h"
#include "app/state/dialogs.h"
#include "app/state/game_surface.h"
#include "app/state/games_picker.h"
#include "app/state/launch_switches.h"
#include "app/state/product_session.h"
#include "app/state/settings.h"
#include "app/state/surroundings.h"
#include "app/uplink/live_link.h"
#include "ui/products/modal/textures.h"

#include <deque>

namespace app {

class LiveLinkHandle;
struct Sc2UiState;
struct ScrUiState;
struct Wc3UiState;

/// The game that signs in first. Its account is used for the whole client, and the other games connect afterwards.
inline constexpr ProductKind leading_product = ProductKind::StarCraft2;

/// The sign-in window that is open, and the game that asked for it.
struct WebSignIn {
    ProductKind product;
    SignInWindow window;
};

/// The kinds of overlays and dialogs that keep keys and focus from the screen below.
enum class Cover : std::uint8_t { None, Overlay, ConnectionModal, Disconnected, Notice, UpdateDialog };

/// All state of the client's window. Only the UI thread uses it.
///
/// The functions that change this state are in the layers above `app/state`, and take an `OmbrivantelView&` as their
/// first argument. They request no frames: the window draws one after each listener, and after each tick that changed
/// something. Listeners capture a pointer to the `OmbrivantelView`, which never moves and outlives its window.
struct OmbrivantelView {
    /// Loads the stored preferences. `start_up` then creates the tabs and the workers.
    OmbrivantelView(Surroundings, PerProduct<GameSurface>);
    OmbrivantelView(OmbrivantelView const&) = delete;
    OmbrivantelView& operator=(OmbrivantelView const&) = delete;
    /// Closes the sign-in window and tells the workers to end. Waits only for the Live link's last batches.
    ~OmbrivantelView();

    Surroundings const surroundings;
    LaunchSwitches const switches;
    Preferences const preferences;

    // The state of the games.
    PerProduct<GameSurface> const surfaces;
    PerProduct<ProductSession> sessions;
    ProductKind active_product = leading_product;
    // The state of each game's window. Created by `GameSurface::start`, and used only in the game's own folder.
    std::shared_ptr<Sc2UiState> sc2_ui;
    std::shared_ptr<ScrUiState> scr_ui;
    std::shared_ptr<Wc3UiState> wc3_ui;

    // The account that the leading game signed in with. The account's other games connect one after the other.
    Account account;
    std::deque<ProductKind> connection_queue;
    std::optional<ProductKind> connecting_product;
    std::optional<WebSignIn> web_sign_in;
    std::deque<session::WebSignInRequest> waiting_sign_ins; ///< Queued until the open sign-in window has closed.

    // Services that belong to no single game.
    std::optional<UpdateEngine> update_engine;
    std::shared_ptr<LiveLinkShared> const live_link;
    std::unique_ptr<LiveLinkHandle> uplink;

    // The screens, and the overlays and dialogs above them.
    GamesPicker games;
    Settings settings;
    ShellOverlayState shell_overlay;
    std::optional<WarningNotice> warning_notice;
    std::deque<WarningNotice> waiting_notices;
    UpdateDialog update_dialog;
    ModalPreview modal_preview{.reduced_motion = switches.reduced_motion};

    // State for drawing.
    toolkit::FocusHandle const focus_handle = toolkit::new_focus(); ///< Focused while no text input is.
    ui::ModalTextureCache modal_textures;
    AssetWarmup asset_warmup;
    std::unique_ptr<PictureCache> pictures = std::make_unique<PictureCache>(surroundings.web);
    Instant frame_instant; ///< The time of the frame being built, or of the last frame.

    Instant now() const { return surroundings.clock.now(); }
    /// The current time of day, as shown beside a new chat line.
    std::string timestamp() const;

    GameSurface const& surface(ProductKind product) const { return surfaces[index_of(product)]; }
    GameSurface const& active_surface() const { return surface(active_product); }
    ProductSession& session(ProductKind product) { return sessions[index_of(product)]; }
    ProductSession const& session(ProductKind product) const { return sessions[index_of(product)]; }
    ProductSession& active_session() { return session(active_product); }
    ProductSession const& active_session() const { return session(active_product); }
    ProductSession& sc2_session() { return session(ProductKind::StarCraft2); }
    ProductSession const& sc2_session() const { return session(ProductKind::StarCraft2); }

    /// Whether the window shows a game's shell instead of the games list.
    bool shell_shown() const { return games.screen == GamesScreenKind::ProductShell || games.entered; }
    bool is_shown(ProductKind product) const { return shell_shown() && active_product == product; }
    /// Whether the window shows the game, or the games list with the game's card.
    bool is_in_sight(ProductKind product) const { return is_shown(product) || !shell_shown(); }
    /// The game in whose style dialogs are drawn.
    ProductKind dialog_product() const { return shell_shown() ? active_product : ProductKind::StarCraft2; }

    // Whether each dialog is really drawn. Only then may a dialog hide the chat, or keep keys and focus from it.
    bool connection_modal_visible() const;
    bool notice_visible() const;
    /// Whether the DISCONNECTED dialog is open or still closing. A notice is drawn above this dialog.
    bool disconnected_visible() const;
    /// Whether the DISCONNECTED dialog has been open long enough for a key or a click to be meant for it.
    bool disconnected_noticed() const;
    bool warning_visible() const { return notice_visible() || disconnected_visible(); }
    /// The topmost overlay or dialog. One that is closing doesn't count, since the user has already left it.
    Cover cover() const;
    bool is_covered() const { return cover() != Cover::None; }
    /// Whether typed text goes to the open whisper conversation instead of the composer.
    bool is_whispering() const
    {
        return shell_overlay.is_open(ShellOverlay::Social) && active_session().social.conversation_open;
    }
};

} // namespace app
