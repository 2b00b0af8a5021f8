#pragma once
#include "core/error.h"
#include "system/secret.h"
#include "system/service_profile.h"
#include "system/url.h"

namespace realm {

/// Signs in on the realm's sign-in page as a browser would. Returns the ticket.
CoreResult<SecretBytes> sign_in_on_the_web(Url const& page, std::string_view name, ServiceProfile const&);

} // namespace realm
