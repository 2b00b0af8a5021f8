#pragma once

#include "core/error.h"
#include "system/path.h"
#include "system/secret.h"

namespace app {

/// A registered feed. It is kept across runs, so that a link that was shared stays good.
struct StoredIdentity {
    SecretBytes token;
    std::string feed_id;
    std::string url; ///< Of the public page.
};

/// Whether people can be given this as the page's address: one of the web, without anything unseen.
bool is_page_address(std::string_view);

/// An identity that can't be read, or has no such address, counts as none.
std::optional<StoredIdentity> load_feed_identity(std::optional<Path> const& data_folder);

CoreResult<> save_feed_identity(std::optional<Path> const& data_folder, StoredIdentity const&);
CoreResult<> remove_feed_identity(std::optional<Path> const& data_folder);

} // namespace app
