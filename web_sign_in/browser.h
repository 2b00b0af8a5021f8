#pragma once

#include "system/net/certificates.h"
#include "system/path.h"
#include "system/secret.h"

#include <optional>

namespace web_sign_in {

struct Visit {
    std::string start_url;
    bool fresh = false;          ///< Forget earlier sign-ins first.
    std::optional<Path> profile; ///< Where cookies are kept for the next time; without it they are not.
    net::TrustRoots roots;
};

/// Shows the sign-in page until it yields a ticket. `Cancelled` when the user closes the window; any other error's
/// text is ready for the user. A visit that ends within its first second never shows a window.
Result<SecretBytes> sign_in(Visit const&);

/// The failure of a window that can't be set up.
Error window_failure(std::string_view cause);

} // namespace web_sign_in
