#pragma once
#include "realm/front_door/notary.h"
#include "system/http/server.h"

namespace realm {

/// Answers a request to the sign-in web site. Its page asks for a name, and then redirects to the client with a ticket.
/// `resources` has the page's fonts and pictures.
http::Response answer_at_sign_in_site(http::Incoming const&, Notary const&, Path const& resources);

} // namespace realm
