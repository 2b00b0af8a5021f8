#pragma once

#include "system/secret.h"

namespace web_sign_in {

/// Returns the ticket from the address that ends a sign-in, "http://localhost:0/…?ST=ticket". Returns nothing for any
/// other address.
std::optional<SecretBytes> ticket_in(std::string_view address);

} // namespace web_sign_in
