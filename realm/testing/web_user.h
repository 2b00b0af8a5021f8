#pragma once
#include "core/error.h"
#include "system/secret.h"
#include "system/service_profile.h"
#include "system/url.h"

namespace realm {

/// Does what a user and a browser do on the realm's sign-in page, and gives the ticket with which it ends.
CoreResult<SecretBytes> sign_in_on_the_web(Url const& page, std::string_view name, ServiceProfile const&);

} // namespace realm
