#pragma once
#include "realm/front_door/notary.h"
#include "system/http/server.h"

namespace realm {

/// The web site on which a user signs in: one page that asks for a name and, given one, redirects to the client with
/// a ticket. Its typefaces and pictures come from `resources`.
http::Response answer_at_sign_in_site(http::Incoming const&, Notary const&, Path const& resources);

} // namespace realm
