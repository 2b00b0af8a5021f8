#pragma once
#include "core/bgs/credential_paths.h"
#include "core/session/credential_store.h"

namespace session {

/// Keeps the credential in a file, protected for the current user. Files of earlier versions, which hold it plain or
/// under the one name that StarCraft II had then, are still read.
class CredentialCache final : public CredentialStore {
public:
    static constexpr std::size_t longest_credential = 16'384;

    explicit CredentialCache(bgs::CredentialCachePaths paths) : paths_(std::move(paths)) {}

    CoreResult<std::optional<SecretBytes>> load() override;
    CoreResult<> store(SecretBytes const&) override;
    /// The older file is never touched. Where there is one, an empty file stays behind to keep it from being read.
    CoreResult<> remove() override;

private:
    CoreResult<Path> primary() const;
    bool has_older_file() const;

    bgs::CredentialCachePaths paths_;
};

} // namespace session
