#pragma once

#include "system/secret.h"

namespace web_sign_in {

/// The ticket, if this is the address with which a sign-in ends: "http://localhost:0/…?ST=ticket".
std::optional<SecretBytes> ticket_in(std::string_view address);

} // namespace web_sign_in
