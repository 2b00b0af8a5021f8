#include "core/games/sc2/chat/catalogs.h"

#include "core/games/sc2/chat/catalog_document.h"
#include "system/strings.h"
#include "system/unicode.h"

namespace sc2::chat {
namespace {

/// Catalog entries with a lower id aren't channels.
constexpr std::uint16_t lowest_channel_id = 1000;

/// "General %d" is a pattern for the names of General's shards.
std::string_view without_shard_number(std::string_view name)
{
    constexpr std::string_view placeholder = "%d";
    if (name.ends_with(placeholder))
        name.remove_suffix(placeholder.size());
    return unicode::trim(name);
}

Result<ErrorCatalog::Texts> error_texts(std::string_view document)
{
    auto const entries = TRY(read_catalog_document(document));
    ErrorCatalog::Texts texts;
    for (auto const& [code, text] : entries)
        texts[code] = text;
    if (texts.empty())
        return fail("catalog contains no error messages");
    return texts;
}

Result<PublicChannelCatalog> public_channels(std::string_view document)
{
    auto const entries = TRY(read_catalog_document(document));
    std::map<std::uint16_t, std::string> names;
    for (auto const& [id, text] : entries) {
        if (auto const name = without_shard_number(text); id >= lowest_channel_id && !name.empty())
            names.try_emplace(id, name);
    }
    if (names.empty())
        return fail("catalog contains no public channels");

    PublicChannelCatalog catalog;
    for (auto& [id, name] : names)
        catalog.entries.push_back({std::move(name), id});
    return catalog;
}

auto as_error_of(std::string_view catalog)
{
    return [catalog](Error const& error) {
        return CoreError(CoreError::Transport, fmt::format("{} catalog error: {}", catalog, error.text));
    };
}

} // namespace

CoreResult<ErrorCatalog::Texts> read_error_catalog(std::string_view document)
{
    return error_texts(document).map_error(as_error_of("Battle.net error"));
}

CoreResult<PublicChannelCatalog> read_public_channel_catalog(std::string_view document)
{
    return public_channels(document).map_error(as_error_of("public-channel"));
}

CoreResult<std::uint16_t> general_channel_id(PublicChannelCatalog const& catalog)
{
    for (auto const& [name, id] : catalog.entries) {
        if (strings::equal_ignoring_ascii_case(name, "General"))
            return id;
    }
    return fail(CoreError::Native, "Battle.net public-channel catalog omits General");
}

} // namespace sc2::chat
