#pragma once
#include "core/error.h"
#include "system/secret.h"

#include <optional>

namespace session {

/// Keeps one game's web credential, which lets the next sign-in do without the web page.
class CredentialStore {
public:
    virtual ~CredentialStore() = default;

    /// Having none is no error.
    virtual CoreResult<std::optional<SecretBytes>> load() = 0;
    virtual CoreResult<> store(SecretBytes const&) = 0;
    /// Succeeds as well when there is none.
    virtual CoreResult<> remove() = 0;
};

} // namespace session
