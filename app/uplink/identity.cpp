/*
 * Keeps the registered feed in one JSON file in the data folder, with its token protected for the
 * user. Saving protects the token, encodes it as base64 and replaces the file; loading takes the
 * same steps backwards. Loading reports each failure as a missing identity, while saving and
 * removing return an error that names the failed step. Without a data folder, there is nothing to
 * load or remove, but saving fails.
 */
#include "app/uplink/identity.h"

#include "system/crypto.h"
#include "system/files.h"
#include "system/protection.h"
#include "system/strict_json.h"
#include "system/unicode.h"
#include "system/url.h"

#include <algorithm>

namespace app {
namespace {

constexpr auto file_name = "live-feed.json";

tl::unexpected<CoreError> refuse(std::string text)
{
    return fail(CoreError(CoreError::Transport, std::move(text)));
}

/// Older files contain the token as plain text instead of the base64 of its protected bytes.
std::optional<SecretBytes> unprotect(std::string_view stored, Path const& folder)
{
    // A text that isn't base64 is no error yet: it goes on as an empty buffer, and the answer of
    // `unprotect` decides.
    auto const decoded = crypto::base64_decode(stored).value_or(SecretBuffer{});
    auto token = UserProtection(folder).unprotect(decoded);
    if (token)
        return SecretBytes::from(*std::move(token));
    // Only this refusal lets the stored text itself count as the token. After any other, the text
    // is not used, so protected bytes that can't be opened aren't mistaken for a plain token.
    if (token.error() == UserProtection::Refusal::NotProtected)
        return SecretBytes::copy_of(as_bytes(stored));
    return std::nullopt;
}

std::string identity_json(ByteView protected_token, StoredIdentity const& identity)
{
    // The keys must match the three that `load_feed_identity` reads.
    std::string json = R"({"token":)";
    strict_json::append_text(json, crypto::base64_encode(protected_token));
    strict_json::append_text(json += R"(,"feed_id":)", identity.feed_id);
    strict_json::append_text(json += R"(,"url":)", identity.url);
    return json + "}";
}

} // namespace

bool is_page_address(std::string_view address)
{
    // `Url::parse` ignores some blanks and line breaks, but the user would see and copy them.
    auto const url = Url::parse(address);
    // The characters are taken from the given text, not from the parsed `url`.
    return url && url->is_web() && std::ranges::all_of(unicode::characters(address), [](char32_t character) {
               return character != ' ' && unicode::stands_visibly(character);
           });
}

std::optional<StoredIdentity> load_feed_identity(std::optional<Path> const& data_folder)
{
    if (!data_folder)
        return std::nullopt;
    // A file that can't be read becomes an empty text, which then fails as JSON just like a
    // damaged file.
    auto const content = files::read_secret(*data_folder / file_name).value_or(SecretBuffer{});
    std::string stored_token, feed_id, url;
    auto const read = strict_json::read(
        as_text(content), {"StoredIdentity", {{"token", &stored_token}, {"feed_id", &feed_id}, {"url", &url}}});
    auto token = read ? unprotect(stored_token, *data_folder) : std::nullopt;
    // The text may be a plain token from an older file. It is wiped after `unprotect` has read it,
    // but before the returns below, so that this happens on failure too.
    wipe(stored_token);
    if (!token || !is_page_address(url))
        return std::nullopt;
    return StoredIdentity{*std::move(token), std::move(feed_id), std::move(url)};
}

CoreResult<> save_feed_identity(std::optional<Path> const& data_folder, StoredIdentity const& identity)
{
    if (!data_folder)
        return refuse("no home directory for the feed identity");
    auto const file = *data_folder / file_name;
    if (auto const made = files::make_folder_for(file); !made)
        return refuse("create feed identity dir: " + made.error().text);
    // Protecting the token comes before the file is replaced, so if it fails, the earlier identity
    // stays in place.
    auto const token = UserProtection(*data_folder).protect(identity.token.view());
    if (!token)
        return refuse("encode feed identity: " + token.error().text);
    auto const written = files::replace(file, as_bytes(identity_json(*token, identity)), files::Access::OwnerOnly);
    if (!written)
        return refuse("write feed identity: " + written.error().text);
    return {};
}

CoreResult<> remove_feed_identity(std::optional<Path> const& data_folder)
{
    // Without a folder, the default `Result` counts as success.
    if (auto const removed = data_folder ? files::remove(*data_folder / file_name) : Result<>(); !removed)
        return refuse("remove feed identity: " + removed.error().text);
    return {};
}

} // namespace app
