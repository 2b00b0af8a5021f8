#pragma once

#include "core/error.h"
#include "system/path.h"
#include "system/secret.h"

namespace app {

/// A registered feed. It is stored across runs, so that a shared link stays valid.
struct StoredIdentity {
    SecretBytes token;
    std::string feed_id;
    std::string url; ///< The address of the public page.
};

/// Whether the text can be shown as the public page's address: an http or https URL without invisible characters.
bool is_page_address(std::string_view);

/// Returns nothing if the stored identity can't be read, or if its `url` is no page address.
std::optional<StoredIdentity> load_feed_identity(std::optional<Path> const& data_folder);

CoreResult<> save_feed_identity(std::optional<Path> const& data_folder, StoredIdentity const&);
CoreResult<> remove_feed_identity(std::optional<Path> const& data_folder);

} // namespace app
