/*
 * Maps settings, channel lists and group names onto the keys of one preference file. Each load
 * reads the file again and checks its values one by one, so within a readable file a bad entry is
 * skipped or replaced by a default without affecting its neighbours. Lists are stored as text with
 * one entry per line, which is why names and keys lose their line breaks before they are joined.
 * load_open_channels() also writes while the stored catalog version is missing or 0, and
 * forget_group_names() goes through it.
 */
#include "app/preferences/preferences.h"

#include "app/preferences/chat_backgrounds.h"
#include "system/decimal.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace app {
namespace {

using sc2::ConversationKey;

constexpr char const* chat_background_key = "chatBackgroundIndex";
constexpr char const* open_channels_key = "openChannels";
constexpr char const* older_open_channels_key = "homeChannels";
std::string const account_channels_prefix = "openChannels.";
constexpr char const* catalog_version_key = "publicChannelCatalogVersion";
constexpr char const* group_names_key = "groupNames";

constexpr unsigned catalog_version = 1;
constexpr std::uint16_t general_in_older_catalog = 1033;

struct StoredSwitch {
    char const* key;
    bool StoredSettings::*value;
};

/// In the order of `Setting`.
constexpr std::array stored_switches{
    StoredSwitch{"showChatTimestamps", &StoredSettings::show_chat_timestamps},
    StoredSwitch{"showJoinLeaveNotifications", &StoredSettings::show_join_leave_notifications},
    StoredSwitch{"liveUplinkEnabled", &StoredSettings::live_uplink_enabled},
};

std::string chat_background_key_of(ProductKind product)
{
    return std::string(chat_background_key).append(".").append(program_code(product));
}

/// Null if the key is absent or its value has another type.
template <class T>
T const* find(PreferenceMap const& map, std::string const& key)
{
    // The pointer leads into `map`, so a caller must keep the map alive while using it. get_ptr()
    // doesn't convert: asked for std::uint64_t, it gives null for -1 and 3.0 as well.
    auto const found = map.find(key);
    return found == map.end() ? nullptr : found->get_ptr<T const*>();
}

std::size_t chat_background_row(PreferenceMap const& map, ProductKind product)
{
    // The product's own row is tried first, then the row shared by all products. A row past the
    // table counts as absent: the table has 12 rows, so a stored 12 is skipped and the shared key
    // gets its turn.
    for (auto const& key : {chat_background_key_of(product), std::string(chat_background_key)})
        if (auto const* row = find<std::uint64_t>(map, key); row && *row < chat_background_table.size())
            return *row;
    return 0;
}

std::vector<std::string_view> lines_of(std::string const* text)
{
    if (!text)
        return {};
    auto lines = strings::split(*text, '\n');
    // The last line has no '\n' after it, so a '\r' at its end isn't half of a line break and
    // stays.
    for (auto& line : std::span(lines).first(lines.size() - 1))
        if (line.ends_with('\r'))
            line.remove_suffix(1);
    return lines;
}

enum class Catalog { Older, Present };

std::vector<ConversationKey> channels_in(std::string const* text, Catalog catalog = Catalog::Present)
{
    std::vector<ConversationKey> keys;
    for (auto const line : lines_of(text)) {
        auto key = ConversationKey::parse(line);
        if (!key || key->is<ConversationKey::Party>())
            continue;
        // Converted before the search for duplicates, so that "public:1033\npublic:1028" from an
        // older catalog gives one key, not two.
        if (catalog == Catalog::Older && *key == ConversationKey(ConversationKey::Public{general_in_older_catalog}))
            key = ConversationKey::general();
        if (std::ranges::find(keys, *key) == keys.end())
            keys.push_back(*std::move(key));
    }
    // Cut only after invalid and repeated lines are gone, so that they don't use up any of the six
    // places.
    keys.resize(std::min(keys.size(), max_open_channels));
    return keys;
}

} // namespace

StoredSettings Preferences::load_settings() const
{
    auto const map = file_.load_preferences();
    StoredSettings settings;
    for (auto const product : all_products)
        settings.chat_backgrounds[index_of(product)] = chat_background_row(map, product);
    for (auto const& [key, value] : stored_switches)
        if (auto const* on = find<bool>(map, key))
            settings.*value = *on;
    return settings;
}

Result<> Preferences::save_setting(Setting setting, bool on) const
{
    // The setting's value is the row number: LiveUplink is 2, which selects "liveUplinkEnabled".
    // If the table and the enum were ordered differently, a change would land under another
    // switch's key.
    return file_.set_preference(stored_switches[static_cast<std::size_t>(setting)].key, on);
}

void Preferences::save_chat_background(ProductKind product, std::size_t row) const
{
    file_.set_preference(chat_background_key_of(product), row);
}

std::vector<ConversationKey> Preferences::load_open_channels() const
{
    auto const map = file_.load_preferences();
    auto const* text = find<std::string>(map, open_channels_key);
    auto const* version = find<std::uint64_t>(map, catalog_version_key);
    bool const outdated = !version || *version == 0;

    // The older key counts only if "openChannels" holds no string. An empty string is a stored
    // list too and hides it.
    auto keys = channels_in(text ? text : find<std::string>(map, older_open_channels_key),
                            outdated ? Catalog::Older : Catalog::Present);
    if (outdated) {
        // The list is written before the version. If only the first write happened, the next load
        // would merely convert again; in the other order, an old 1033 could be left behind and
        // taken for a channel of the present catalog.
        save_open_channels(keys);
        file_.set_preference(catalog_version_key, catalog_version);
    }

    // Added after the save, so this default is returned but not stored by the conversion above.
    if (keys.empty())
        keys.emplace_back(ConversationKey::general());
    return keys;
}

void Preferences::save_open_channels(std::span<ConversationKey const> keys,
                                     std::optional<std::uint64_t> account_id) const
{
    std::vector<std::string> lines;
    for (auto const& key : keys.first(std::min(keys.size(), max_open_channels)))
        lines.push_back(without_line_breaks(key.text()));
    auto const text = strings::join(lines, "\n");
    // The account's list has a key of its own, so it outlasts later calls without an account,
    // which replace only the common list.
    if (account_id)
        file_.set_preference(account_channels_prefix + std::to_string(*account_id), text);
    file_.set_preference(open_channels_key, text);
}

std::map<std::uint64_t, std::vector<ConversationKey>> Preferences::load_channels_by_account() const
{
    auto const map = file_.load_preferences();
    std::map<std::uint64_t, std::vector<ConversationKey>> channels;
    for (auto const& [key, text] : map.items())
        if (key.starts_with(account_channels_prefix))
            if (auto const id = strings::parse_decimal<std::uint64_t>(key.substr(account_channels_prefix.size())))
                channels[*id] = channels_in(text.get_ptr<std::string const*>());
    return channels;
}

GroupNameMap Preferences::load_group_names() const
{
    auto const map = file_.load_preferences();
    GroupNameMap names;
    for (auto const line : lines_of(find<std::string>(map, group_names_key))) {
        auto const tab = line.find('\t');
        // Only the first tab separates, so "9\tA\tB" is group 9 with the name "A\tB". A line
        // without a tab or without a name is skipped.
        if (tab == line.npos || tab + 1 == line.size())
            continue;
        if (auto const id = strings::parse_decimal<std::uint32_t>(line.substr(0, tab)))
            names[*id] = line.substr(tab + 1);
    }
    return names;
}

void Preferences::save_group_name(std::uint32_t group_id, std::string_view name) const
{
    auto names = load_group_names();
    auto const plain_name = without_line_breaks(name);
    // For an unknown group, names[group_id] first adds an empty name. `plain_name` isn't empty, so
    // it differs and the list is written; an equal name that was stored already ends the call
    // without a write.
    if (!plain_name.empty() && std::exchange(names[group_id], plain_name) != plain_name)
        save_group_names(names);
}

void Preferences::forget_group_names() const
{
    // Has at least one key, because an empty list reads as general(). If there is no club among
    // the keys, the names of all groups are removed.
    auto const channels = load_open_channels();
    auto names = load_group_names();
    auto const has_no_channel = [&](auto const& name) {
        return !std::ranges::count(channels, ConversationKey(ConversationKey::Club{name.first}));
    };
    if (std::erase_if(names, has_no_channel))
        save_group_names(names);
}

void Preferences::save_group_names(GroupNameMap const& names) const
{
    std::vector<std::string> lines;
    for (auto const& [id, stored_name] : names)
        lines.push_back(std::to_string(id) + '\t' + stored_name);
    file_.set_preference(group_names_key, strings::join(lines, "\n"));
}

std::string without_line_breaks(std::string_view text)
{
    return strings::replace_all(strings::replace_all(text, "\r", " "), "\n", " ");
}

} // namespace app
