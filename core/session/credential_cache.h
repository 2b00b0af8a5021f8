#pragma once
#include "core/bgs/credential_paths.h"
#include "core/session/credential_store.h"

namespace session {

/// Stores the credential in a file, protected for the current user. Also reads files of earlier versions, which are
/// unprotected or, for StarCraft II, have an older name.
class CredentialCache final : public CredentialStore {
public:
    static constexpr std::size_t longest_credential = 16'384;

    explicit CredentialCache(bgs::CredentialCachePaths paths) : paths_(std::move(paths)) {}

    CoreResult<std::optional<SecretBytes>> load() override;
    CoreResult<> store(SecretBytes const&) override;
    /// Never changes the file with the older name. If there is one, leaves an empty new file, so that the older one
    /// isn't read.
    CoreResult<> remove() override;

private:
    CoreResult<Path> primary() const;
    bool has_older_file() const;

    bgs::CredentialCachePaths paths_;
};

} // namespace session
