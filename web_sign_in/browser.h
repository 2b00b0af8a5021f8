#pragma once

#include "system/net/certificates.h"
#include "system/path.h"
#include "system/secret.h"

#include <optional>

namespace web_sign_in {

struct Visit {
    std::string start_url;
    bool fresh = false;          ///< Forget earlier sign-ins first.
    std::optional<Path> profile; ///< The folder for cookies. Without it, cookies are not stored.
    net::TrustRoots roots;
};

/// Shows the sign-in page until it yields a ticket. Fails with `Cancelled` if the user closes the window; the text of
/// any other error can be shown to the user. The window appears after a second, or at once if the visit is `fresh`.
Result<SecretBytes> sign_in(Visit const&);

/// The error for a window that can't be opened.
Error window_failure(std::string_view cause);

} // namespace web_sign_in
