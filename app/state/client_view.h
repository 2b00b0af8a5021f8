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

/// The game that signs in first. Its account is the client's, and the other games connect after it.
inline constexpr ProductKind leading_product = ProductKind::StarCraft2;

/// The sign-in window that is open, and the game that asked for it.
struct WebSignIn {
    ProductKind product;
    SignInWindow window;
};

/// What keeps keys and focus from the screen beneath it.
enum class Cover : std::uint8_t { None, Overlay, ConnectionModal, Disconnected, Notice, UpdateDialog };

/// All state of the client's window. Only the UI thread touches it.
///
/// What can be done with it is written as functions that take it first, in the rooms above this one.
/// They ask for no frames: the window draws one after each listener and after a tick that changed something. It stays
/// at one address and outlives its window, so listeners capture a pointer to it.
struct OmbrivantelView {
    /// With the stored preferences, but no tabs and no workers yet: `start_up` goes on from here.
    OmbrivantelView(Surroundings, PerProduct<GameSurface>);
    OmbrivantelView(OmbrivantelView const&) = delete;
    OmbrivantelView& operator=(OmbrivantelView const&) = delete;
    /// Closes the sign-in window and tells the workers to end. It waits for nothing but the Live link's last batches.
    ~OmbrivantelView();

    Surroundings const surroundings;
    LaunchSwitches const switches;
    Preferences const preferences;

    // The games.
    PerProduct<GameSurface> const surfaces;
    PerProduct<ProductSession> sessions;
    ProductKind active_product = leading_product;
    // What their windows show. Each is made by its surface's `start`, and known only in its game's folder.
    std::shared_ptr<Sc2UiState> sc2_ui;
    std::shared_ptr<ScrUiState> scr_ui;
    std::shared_ptr<Wc3UiState> wc3_ui;

    // The account that the leading game signed in with. Its other games connect one after the other.
    Account account;
    std::deque<ProductKind> connection_queue;
    std::optional<ProductKind> connecting_product;
    std::optional<WebSignIn> web_sign_in;
    std::deque<session::WebSignInRequest> waiting_sign_ins; ///< For that window to close.

    // The services beside the games.
    std::optional<UpdateEngine> update_engine;
    std::shared_ptr<LiveLinkShared> const live_link;
    std::unique_ptr<LiveLinkHandle> uplink;

    // The screens, and what lies above them.
    GamesPicker games;
    Settings settings;
    ShellOverlayState shell_overlay;
    std::optional<WarningNotice> warning_notice;
    std::deque<WarningNotice> waiting_notices;
    UpdateDialog update_dialog;
    ModalPreview modal_preview{.reduced_motion = switches.reduced_motion};

    // For drawing.
    toolkit::FocusHandle const focus_handle = toolkit::new_focus(); ///< Has the focus when no input does.
    ui::ModalTextureCache modal_textures;
    AssetWarmup asset_warmup;
    std::unique_ptr<PictureCache> pictures = std::make_unique<PictureCache>(surroundings.web);
    Instant frame_instant; ///< Of the frame being built, or the last one.

    Instant now() const { return surroundings.clock.now(); }
    /// The time of day, as a line that is written now shows it.
    std::string timestamp() const;

    GameSurface const& surface(ProductKind product) const { return surfaces[index_of(product)]; }
    GameSurface const& active_surface() const { return surface(active_product); }
    ProductSession& session(ProductKind product) { return sessions[index_of(product)]; }
    ProductSession const& session(ProductKind product) const { return sessions[index_of(product)]; }
    ProductSession& active_session() { return session(active_product); }
    ProductSession const& active_session() const { return session(active_product); }
    ProductSession& sc2_session() { return session(ProductKind::StarCraft2); }
    ProductSession const& sc2_session() const { return session(ProductKind::StarCraft2); }

    /// Whether a game's shell fills the window, and not the games list.
    bool shell_shown() const { return games.screen == GamesScreenKind::ProductShell || games.entered; }
    bool is_shown(ProductKind product) const { return shell_shown() && active_product == product; }
    /// Behind another game nothing of this one is to be seen; the games list shows its card.
    bool is_in_sight(ProductKind product) const { return is_shown(product) || !shell_shown(); }
    /// The game in whose style dialogs are drawn.
    ProductKind dialog_product() const { return shell_shown() ? active_product : ProductKind::StarCraft2; }

    // Whether these are really drawn. Only then may they hide the chat, or keep keys and focus from it.
    bool connection_modal_visible() const;
    bool notice_visible() const;
    /// The shown game has lost its connection, or its dialog is still closing. A notice lies above this one.
    bool disconnected_visible() const;
    /// Whether that dialog has been there for long enough to be meant by a key or a click.
    bool disconnected_noticed() const;
    bool warning_visible() const { return notice_visible() || disconnected_visible(); }
    /// The topmost of what lies above the screen. What is closing doesn't count: the user has moved on.
    Cover cover() const;
    bool is_covered() const { return cover() != Cover::None; }
    /// What the user types goes to the open conversation, and not to the composer.
    bool is_whispering() const
    {
        return shell_overlay.is_open(ShellOverlay::Social) && active_session().social.conversation_open;
    }
};

} // namespace app
