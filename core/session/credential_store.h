#pragma once
#include "core/error.h"
#include "system/secret.h"

#include <optional>

namespace session {

/// Stores one game's web credential, with which the next sign-in needs no web page.
class CredentialStore {
public:
    virtual ~CredentialStore() = default;

    /// Absent if no credential is stored.
    virtual CoreResult<std::optional<SecretBytes>> load() = 0;
    virtual CoreResult<> store(SecretBytes const&) = 0;
    /// Succeeds if no credential is stored.
    virtual CoreResult<> remove() = 0;
};

} // namespace session
