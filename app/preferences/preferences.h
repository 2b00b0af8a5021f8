#pragma once

#include "app/preferences/preference_file.h"
#include "core/games/sc2/conversation_key.h"
#include "product/product.h"

#include <map>
#include <span>
#include <vector>

namespace app {

/// The service lets one user be in this many channels at once, not counting the party.
constexpr std::size_t max_open_channels = 6;

using GroupNameMap = std::map<std::uint32_t, std::string>;

/// One of the three switches in the settings.
enum class Setting : std::uint8_t { Timestamps, JoinLeaveNotifications, LiveUplink };

/// What the user has chosen in the settings.
struct StoredSettings {
    PerProduct<std::size_t> chat_backgrounds{}; ///< Rows of `chat_background_table`.
    bool show_chat_timestamps = true;
    bool show_join_leave_notifications = true;
    bool live_uplink_enabled = false;
};

/// What the client stores between two runs. Missing or malformed values read as their defaults.
class Preferences {
public:
    explicit Preferences(std::optional<Path> const& folder) : file_(folder) {}

    StoredSettings load_settings() const;
    Result<> save_setting(Setting, bool on) const;
    void save_chat_background(ProductKind, std::size_t row) const;

    /// Returns one to six keys. Converts the list that an older version has stored.
    std::vector<sc2::ConversationKey> load_open_channels() const;
    /// With an account, the list is also stored as that account's own.
    void save_open_channels(std::span<sc2::ConversationKey const>, std::optional<std::uint64_t> account_id = {}) const;
    /// The channels that each account had open when it was last signed in.
    std::map<std::uint64_t, std::vector<sc2::ConversationKey>> load_channels_by_account() const;

    GroupNameMap load_group_names() const;
    /// Writes nothing if the name is stored already.
    void save_group_name(std::uint32_t group_id, std::string_view name) const;
    /// Removes the names of all groups that are not among the stored open channels.
    void forget_group_names() const;

private:
    void save_group_names(GroupNameMap const&) const;

    PreferenceFile file_;
};

/// Replaces line breaks by spaces, since stored lists have one entry per line.
std::string without_line_breaks(std::string_view);

} // namespace app
